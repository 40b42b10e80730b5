#include "platform/folders.h"

#include <sys/mount.h>

#include <QDir>
#include <QStandardPaths>

#include "testing/testing.h"

using namespace platform;
using namespace Qt::StringLiterals;

namespace {

TEST(Folders, OfADiskThatIsNotThereAreAtHome) {
  const QString downloads = downloadsFolder(), videos = videosFolder();
  EXPECT_EQ(downloads, QStandardPaths::writableLocation(QStandardPaths::DownloadLocation));
  EXPECT_TRUE(QFileInfo(downloads).isDir());
  ASSERT_TRUE(QDir().rmdir(videos));
  ASSERT_TRUE(QFile::link(u"/gone/disk"_s, videos));
  EXPECT_EQ(videosFolder(), QDir::homePath());
  EXPECT_TRUE(QFile::remove(videos));
  EXPECT_EQ(videosFolder(), videos) << "the disk is back";
}

TEST(Folders, ThatCannotBeWrittenIntoAreAtHome) {
  const QString videos = videosFolder();
  QFile::setPermissions(videos, QFile::ReadOwner | QFile::ExeOwner);
  // Nothing but the disk itself keeps root from writing.
  const QByteArray path = videos.toLocal8Bit();
  const bool isRoot = QFileInfo(videos).isWritable();
  if (isRoot && mount("tmpfs", path.constData(), "tmpfs", MS_RDONLY, "size=4k") != 0)
    GTEST_SKIP() << "may not mount a disk";
  EXPECT_EQ(videosFolder(), QDir::homePath());
  if (isRoot) umount2(path.constData(), MNT_DETACH);
  QFile::setPermissions(videos, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
  EXPECT_EQ(videosFolder(), videos);
}

}  // namespace
