#include "platform/ui/end_signals.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <utility>

#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

// A handler may do next to nothing, so it only wakes the event loop through a pipe.
int g_pipe[2] = {-1, -1};

std::function<void()> g_end;  // as long as there is an application object

// The toolkit leaves by exit() when the display goes away. What belongs to a thread is destroyed first, while
// all that the windows need is still there.
struct AtExit {
  ~AtExit() {
    if (g_end) g_end();
  }
};

void NoteSignal(int) {
  const int saved = errno;
  [[maybe_unused]] const ssize_t written = write(g_pipe[1], "", 1);
  errno = saved;
}

}  // namespace

void CatchEndSignals() {
  struct sigaction action {};
  // Whoever read our messages may have ended before us. Programs started from here do not inherit a handler.
  action.sa_handler = [](int) {};
  action.sa_flags = SA_RESTART;
  sigaction(SIGPIPE, &action, nullptr);

  if (g_pipe[0] < 0 && pipe2(g_pipe, O_CLOEXEC | O_NONBLOCK) != 0) return;
  action.sa_handler = NoteSignal;
  action.sa_flags = SA_RESTART | SA_RESETHAND;
  for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
    struct sigaction before {};
    sigaction(signal, nullptr, &before);
    if (before.sa_handler != SIG_IGN) sigaction(signal, &action, nullptr);  // nohup knows better
  }
}

void WhenAskedToEnd(std::function<void()> call) {
  if (g_pipe[0] < 0) return;
  auto* notifier = new QSocketNotifier(g_pipe[0], QSocketNotifier::Read, qApp);
  g_end = [notifier, call = std::move(call)] {
    if (!notifier->isEnabled()) return;
    notifier->setEnabled(false);
    Guarded(call);
  };
  QObject::connect(notifier, &QSocketNotifier::activated, notifier, [] { g_end(); });
  QObject::connect(notifier, &QObject::destroyed, [] { g_end = nullptr; });
  static const thread_local AtExit at_exit;
}

}  // namespace quillbox
