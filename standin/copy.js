// A copy of the world that answers questions, and hears of changes a moment after everybody was told.
export class Copy {
  lateMs = 0;
  answers = new Map();

  changes() {
    for (const answer of this.answers.values()) answer.until ??= Date.now() + this.lateMs;
  }

  async answer({ method, url, headers }, ask) {
    if (method !== 'GET' || !this.lateMs) return ask();
    const question = [url, headers.authorization, headers['x-chat-token']].join();
    const known = this.answers.get(question);
    if (known?.until > Date.now()) return known.content;
    const content = await ask();
    this.answers.set(question, { content });
    return content;
  }
}
