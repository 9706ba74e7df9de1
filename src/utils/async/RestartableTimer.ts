/** Runs at most one timer: starting it again stops the one before. */
export class RestartableTimer {
  private stopRunning: () => void = () => undefined;

  start(task: () => void, delay: number): void {
    this.stopRunning();
    const timer = setTimeout(task, delay);
    this.stopRunning = () => clearTimeout(timer);
  }

  startRepeating(task: () => void, period: number): void {
    this.stopRunning();
    const timer = setInterval(task, period);
    this.stopRunning = () => clearInterval(timer);
  }

  stop(): void {
    this.stopRunning();
  }
}
