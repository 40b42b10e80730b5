// A long list of messages that is cheap to copy and to change: copies share their blocks, and a
// change renews one block. So a state with 10,000 messages follows its predecessor as fast as one
// with 100.
#pragma once

#include <memory>

#include <QList>

#include "data/models/chat.h"

namespace providers {

class MessageLog {
 public:
  using Message = std::shared_ptr<const data::ChatMessageModel>;

  // What differs between two lists: `removed` messages from `first` on gave way to `added` ones.
  struct Change {
    qsizetype first = 0;
    qsizetype removed = 0;
    qsizetype added = 0;
  };
  static Change between(const MessageLog& before, const MessageLog& after);

  qsizetype size() const { return size_; }
  bool isEmpty() const { return size_ == 0; }
  const Message& at(qsizetype index) const;

  void insert(qsizetype index, Message message);
  void append(Message message) { insert(size_, std::move(message)); }
  void replace(qsizetype index, Message message);
  void remove(qsizetype index);

  // The last place whose message fits, -1 when there is none.
  template <typename Fits>
  qsizetype findLast(Fits fits) const {
    qsizetype index = size_;
    for (auto block = blocks_.crbegin(); block != blocks_.crend(); ++block)
      for (auto message = block->crbegin(); message != block->crend(); ++message)
        if (--index; fits(**message)) return index;
    return -1;
  }

  template <typename Call>
  void forEach(Call call) const {
    forEach(0, size_, call);
  }
  template <typename Call>
  void forEach(qsizetype first, qsizetype count, Call call) const {
    if (count <= 0) return;
    for (auto [block, index] = find(first); count > 0; ++block, index = 0)
      for (; index < blocks_[block].size() && count > 0; ++index, --count)
        call(blocks_[block][index]);
  }

  friend bool operator==(const MessageLog& a, const MessageLog& b) {
    return a.size_ == b.size_ && between(a, b).added == 0;
  }

 private:
  using Block = QList<Message>;
  struct Place {
    qsizetype block;
    qsizetype index;
  };
  Place find(qsizetype index) const;

  QList<Block> blocks_;  // none is empty
  qsizetype size_ = 0;
};

}  // namespace providers
