# Sourced by run, test, bench and fuzz: installs what is missing, configures and builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# install_packages NAME...   installs those Debian packages that are not there yet.
install_packages() {
  local package missing=() as_root=()
  for package in "$@"; do
    dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null | grep -q '^installed' || missing+=("$package")
  done
  ((${#missing[@]})) || return 0
  echo "Installing: ${missing[*]}"
  if [[ $(id -u) != 0 ]]; then
    command -v sudo >/dev/null || { echo "Please install these packages as root: apt-get install ${missing[*]}" >&2; exit 1; }
    as_root=(sudo)
  fi
  "${as_root[@]}" apt-get update -qq
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# configure FOLDER [OPTION]...   chooses the folder that `build` builds in.
configure() {
  build_folder=$1
  shift
  local made_for
  made_for=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$build_folder/CMakeCache.txt" 2>/dev/null) || true
  [[ -z $made_for || $made_for -ef . ]] || set -- --fresh "$@"  # the checkout has been moved
  # The generator finds new source files by itself, so one configuration lasts.
  if (($#)) || [[ ! -f $build_folder/build.ninja ]]; then cmake -S . -B "$build_folder" -G Ninja "$@" >/dev/null; fi
}

build() { cmake --build "$build_folder" --target "$@"; }

# all_sources PATTERN...   the project's files whose names match, each ended by a NUL.
all_sources() {
  local pattern
  for pattern in "$@"; do find . \( -path ./build -o -path './.*' \) -prune -o -type f -path "$pattern" -print0; done
}

install_packages $(grep -v '^#' scripts/packages.txt)
