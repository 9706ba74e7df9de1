/**
 * Clears all timers at the end of a test file. Otherwise they would keep Jest's worker alive, and call destroyed
 * modules.
 */
module.exports = (Environment) =>
  class extends Environment {
    #timers = new Set();
    #hasEnded = false;

    async setup() {
      await super.setup();
      for (const name of ['setTimeout', 'setInterval']) {
        const start = this.global[name];
        this.global[name] = new Proxy(start, {
          apply: (_, __, args) => this.#keep(start(...args)),
        });
      }
    }

    #keep(timer) {
      if (this.#hasEnded) clearTimeout(timer);
      else this.#timers.add(timer);
      return timer;
    }

    async teardown() {
      this.#hasEnded = true;
      for (const timer of this.#timers) clearTimeout(timer);
      await super.teardown();
    }
  };
