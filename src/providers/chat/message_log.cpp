#include "providers/chat/message_log.h"

#include <algorithm>

namespace providers {
namespace {

constexpr qsizetype fullBlock = 128;

}  // namespace

// Most questions are about the newest messages.
MessageLog::Place MessageLog::find(qsizetype index) const {
  auto start = size_;
  for (auto block = blocks_.size() - 1; block >= 0; --block) {
    start -= blocks_[block].size();
    if (index >= start) return {block, index - start};
  }
  return {0, 0};
}

const MessageLog::Message& MessageLog::at(qsizetype index) const {
  const auto place = find(index);
  return blocks_[place.block][place.index];
}

void MessageLog::insert(qsizetype index, Message message) {
  if (index == size_) {
    ++size_;
    if (blocks_.isEmpty() || blocks_.constLast().size() >= fullBlock) blocks_.emplace_back();
    blocks_.last().append(std::move(message));
    return;
  }
  const auto place = find(index);
  ++size_;
  auto& block = blocks_[place.block];
  block.insert(place.index, std::move(message));
  if (block.size() < 2 * fullBlock) return;
  auto second = block.sliced(fullBlock);
  block.resize(fullBlock);
  blocks_.insert(place.block + 1, std::move(second));
}

void MessageLog::replace(qsizetype index, Message message) {
  const auto place = find(index);
  blocks_[place.block][place.index] = std::move(message);
}

void MessageLog::remove(qsizetype index) {
  const auto place = find(index);
  blocks_[place.block].removeAt(place.index);
  if (blocks_[place.block].isEmpty()) blocks_.removeAt(place.block);
  --size_;
}

MessageLog::Change MessageLog::between(const MessageLog& before, const MessageLog& after) {
  const auto &a = before.blocks_, &b = after.blocks_;
  const auto shorter = std::min(a.size(), b.size());
  qsizetype first = 0, front = 0;
  while (front < shorter && a[front].isSharedWith(b[front])) first += a[front++].size();
  qsizetype back = 0;
  while (back < shorter - front && a[a.size() - 1 - back].isSharedWith(b[b.size() - 1 - back]))
    ++back;

  // Of the blocks that differ, most messages are the same.
  const auto rest = [&](const QList<Block>& blocks) {
    Block messages;
    for (auto i = front; i < blocks.size() - back; ++i) messages += blocks[i];
    return messages;
  };
  const Block was = rest(a), is = rest(b);
  const auto common = std::min(was.size(), is.size());
  qsizetype same = 0, sameAtEnd = 0;
  while (same < common && was[same] == is[same]) ++same;
  while (sameAtEnd < common - same &&
         was[was.size() - 1 - sameAtEnd] == is[is.size() - 1 - sameAtEnd])
    ++sameAtEnd;
  return {first + same, was.size() - same - sameAtEnd, is.size() - same - sameAtEnd};
}

}  // namespace providers
