/** What a finger touches. All positions are on the page. */
export interface Touched<View> {
  view: View;
  /** Where the view begins. */
  left: number;
  top: number;
  pageX: number;
  pageY: number;
}

type Finger<View> = Touched<View> & { identifier: number };

/** Sends the touch events of each system (`JSTouchDispatcher.kt`, `RCTSurfaceTouchHandler.mm`). */
export class TouchScreen<View> {
  private held: Finger<View>[] = [];
  /** Until all fingers are up, Android sends events to the view under the first one. */
  private first?: View;

  constructor(
    private readonly os: string,
    private readonly send: (view: View, type: string, event: object) => void,
  ) {}

  /** Puts down several fingers at the same time. */
  down(...places: Touched<View>[]): void {
    for (const together of this.reported(places)) {
      const fingers = together.map((place) => {
        const ids = this.held.map(({ identifier }) => identifier);
        const finger = { ...place, identifier: [0, 1, 2, 3].find((id) => !ids.includes(id))! };
        this.held.push(finger);
        return finger;
      });
      this.dispatch('topTouchStart', fingers);
    }
  }

  /** Lifts the fingers on these views at the same time. */
  up(...views: View[]): void {
    const lifted = this.held.filter(({ view }) => views.includes(view));
    for (const fingers of this.reported(lifted)) {
      const targets = this.held;
      this.held = this.held.filter((finger) => !fingers.includes(finger));
      this.dispatch('topTouchEnd', fingers, targets);
    }
    if (this.held.length === 0) this.first = undefined;
  }

  /** The system has taken the fingers away from the app, without a word. */
  forget(): void {
    this.held = [];
    this.first = undefined;
  }

  /** iOS reports in one event what several fingers do at the same time. */
  private reported<T>(fingers: T[]): T[][] {
    return this.os === 'ios' ? [fingers] : fingers.map((finger) => [finger]);
  }

  private dispatch(type: string, changed: Finger<View>[], targets = this.held): void {
    this.first ??= changed[0]!.view;
    // On Android all positions are relative to the view under the finger that has been down longest
    const oldest = this.held[0] ?? changed[0]!;
    const timestamp = performance.now();
    const describe = ({ view: _, left, top, ...finger }: Finger<View>) => {
      const origin = this.os === 'ios' ? { left, top } : oldest;
      const locationX = finger.pageX - origin.left;
      return { ...finger, timestamp, locationX, locationY: finger.pageY - origin.top };
    };
    const touches = this.held.map(describe);
    const changedTouches = changed.map(describe);
    const event = { ...changedTouches[0], touches, changedTouches };
    if (this.os === 'android') return this.send(this.first, type, event);
    for (const view of new Set(changed.map((finger) => finger.view))) {
      const targetTouches = targets.filter((finger) => finger.view === view).map(describe);
      this.send(view, type, { ...event, targetTouches });
    }
  }
}
