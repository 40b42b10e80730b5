// The window for files, also where a network drive does not answer. This program sees disks of its
// own.
#include <fcntl.h>
#include <sched.h>
#include <sys/mount.h>

#include <thread>

#include <QApplication>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QListView>
#include <QSettings>

#include "widgets_window.h"

using namespace std::chrono_literals;

namespace {

// Before the program has threads, which would stay outside.
const bool isAlone =
    unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;

// Whoever looks there waits until it is taken away.
class DeadDrive {
 public:
  explicit DeadDrive(const QString& place) : place_(QFile::encodeName(place)) {
    QDir().mkpath(place);
    const auto server = "fd=" + QByteArray::number(server_);
    isThere =
        mount("drive", place_, "fuse", 0, server + ",rootmode=40000,user_id=0,group_id=0") == 0;
  }
  ~DeadDrive() { umount2(place_, MNT_DETACH); }

  bool isThere = false;
  // Then the program has stood still for it.
  std::atomic<bool> hasGivenUp = false;

 private:
  const QByteArray place_;
  const int server_ = open("/dev/fuse", O_RDWR | O_CLOEXEC);
  const std::jthread patience_{[this](const std::stop_token& isOver) {
    const auto end = std::chrono::steady_clock::now() + 10s;
    while (!isOver.stop_requested() && !hasGivenUp) {
      std::this_thread::sleep_for(20ms);
      hasGivenUp = std::chrono::steady_clock::now() > end;
    }
    ::close(server_);
  }};
};

class FileChoices : public Widgets {
 protected:
  void SetUp() override {
    Widgets::SetUp();
    show("Item { id: page } FileChoice { id: files }");
  }

  static QList<QFileDialog*> all() {
    QList<QFileDialog*> all;
    for (auto* const one : QApplication::topLevelWidgets())
      if (auto* const files = qobject_cast<QFileDialog*>(one)) all += files;
    return all;
  }
  QFileDialog& open() const {
    evaluate("files.open(page)");
    const auto windows = all();
    return **std::ranges::find_if(windows, &QWidget::isVisible);
  }
  void close() const { evaluate("files.close()"); }

  static QString withLetter(const QString& folder) {
    QDir().mkpath(folder);
    EXPECT_TRUE(QFile(folder + "/letter.txt").open(QFile::WriteOnly));
    return folder;
  }
  void chooseLetter(const QString& folder) const {
    QDialog& files = open();
    static_cast<QFileDialog&>(files).selectFile(folder + "/letter.txt");
    files.accept();
  }
  static bool showsLetter(const QFileDialog& files) {
    const auto* const list = files.findChild<QListView*>("listView");
    const auto* const names = list->model();
    return testing_kit::waitUntil([&] {
      const auto first = names->index(0, 0, list->rootIndex());
      return !names->match(first, Qt::DisplayRole, "letter.txt").isEmpty();
    });
  }

  const QString home = withLetter(QDir::homePath());
  const QString work = withLetter(home + "/work");
};

}  // namespace

TEST_F(FileChoices, BeginWhereAFileWasChosenLast) {
  chooseLetter(work);
  open().setDirectory(home);
  close();
  EXPECT_EQ(open().directory().path(), work);
}

TEST_F(FileChoices, ForgetNoPlaceOfTheUser) {
  // Qt's own, for all its programs, with a drive that is not there now.
  const QString folder = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
  QSettings shared(folder + "/QtProject.conf", QSettings::IniFormat);
  const QStringList places{"file:", "file:///media/stick"};
  shared.setValue("FileDialog/shortcuts", places);
  shared.sync();
  open();
  close();
  ASSERT_TRUE(testing_kit::waitUntil([] { return all().isEmpty(); }));
  shared.sync();
  EXPECT_EQ(shared.value("FileDialog/shortcuts").toStringList(), places);
}

// On a slow drive the program would stand still for each.
TEST_F(FileChoices, LookIntoNoFile) {
  QFile picture(home + "/picture");
  ASSERT_TRUE(picture.open(QFile::WriteOnly));
  picture.write("\x89PNG\r\n\x1a\n");
  picture.close();
  const auto& files = open();
  ASSERT_TRUE(showsLetter(files));
  const auto* const model = files.findChild<QFileSystemModel*>();
  const auto kindOf = [&](const QString& name) {
    return model->index(home + '/' + name, 2).data().toString();
  };
  EXPECT_NE(kindOf("letter.txt"), kindOf("picture"));
  EXPECT_FALSE(kindOf("picture").contains("PNG")) << kindOf("picture").toStdString();
}

TEST_F(FileChoices, NeverWaitForANetworkDrive) {
  const QString documents = withLetter(home + "/Documents");
  const QString downloads = withLetter(home + "/Downloads"),
                elsewhere = withLetter(work + "/drive");
  const struct {
    const char* name;
    QString drive, link, last, begins;
  } cases[] = {
      {"in the home folder", home + "/drive", "", home, documents},
      {"a link in the home folder", elsewhere, home + "/link", home, documents},
      {"the last folder", elsewhere, "", elsewhere, home},
      {"a usual place", downloads, "", documents, documents},
  };
  for (const auto& [name, place, link, last, begins] : cases) {
    SCOPED_TRACE(name);
    chooseLetter(last);
    ASSERT_TRUE(testing_kit::waitUntil([] { return all().isEmpty(); }));
    {
      const DeadDrive drive(place);
      if (!isAlone || !drive.isThere) GTEST_SKIP() << "may have no drive of its own";
      if (!link.isEmpty()) QFile::link(place, link);
      for (int time = 0; time < 2; ++time) {
        auto& files = open();
        EXPECT_EQ(files.directory().path(), begins);
        EXPECT_TRUE(showsLetter(files));
        // He goes there by himself.
        files.setDirectory(QFileInfo(link.isEmpty() ? place : link).path());
        close();
      }
      EXPECT_FALSE(drive.hasGivenUp);
    }
    EXPECT_TRUE(testing_kit::waitUntil([] { return all().isEmpty(); }));
    if (!link.isEmpty()) QFile::remove(link);
  }
}
