import { act } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';

interface Fiber {
  type: unknown;
  stateNode: unknown;
  /** The parent */
  return: Fiber | null;
  memoizedProps: { accessibilityLabel?: string; style?: ViewStyle };
}

interface View {
  fiber: Fiber;
  children: View[];
}

interface Finger {
  identifier: number;
  key: Key;
  pageX: number;
  pageY: number;
}

interface Key {
  label: string;
  fiber: Fiber;
  left: number;
  top: number;
}

function findParentView({ return: outer }: Fiber): Fiber | null {
  return !outer || typeof outer.type === 'string' ? outer : findParentView(outer);
}

/** The keypad's position on the screen. */
const KEYPAD = { left: 50, top: 400 };

const INSIDE = 16;
const ELSEWHERE = 1;

const mockDom = {
  linkRootNode: () => ({}),
  getParentNode: ({ fiber }: View) => findParentView(fiber),
  compareDocumentPosition(outer: View, { fiber }: View): number {
    for (let view = findParentView(fiber); view; view = findParentView(view))
      if (view.stateNode === outer.fiber.stateNode) return INSIDE;
    return ELSEWHERE;
  },
  measure: () => {},
};
jest.mock('react-native/src/private/webapis/dom/nodes/specs/NativeDOM', () => ({
  __esModule: true,
  get default() {
    return mockDom;
  },
}));

let dispatchEvent: (fiber: Fiber | null, type: string, event: object) => void;
let renderedViews: View[] = [];

// Must be set before the renderer is loaded, as it keeps references to these functions
Object.assign((globalThis as unknown as { nativeFabricUIManager: object }).nativeFabricUIManager, {
  registerEventHandler: (handler: typeof dispatchEvent) => (dispatchEvent = handler),
  createNode: (...[, , , , fiber]: [number, string, number, object, Fiber]) => ({
    fiber,
    children: [],
  }),
  cloneNodeWithNewProps: (view: View) => view,
  cloneNodeWithNewChildren: ({ fiber }: View) => ({ fiber, children: [] }),
  cloneNodeWithNewChildrenAndProps: ({ fiber }: View) => ({ fiber, children: [] }),
  appendChild: (parent: View, child: View) => void parent.children.push(child),
  createChildSet: () => [],
  appendChildToSet: (set: View[], child: View) => void set.push(child),
  completeRoot: (_root: number, set: View[]) => (renderedViews = set),
  setIsJSResponder: () => {},
});

const createPhasedEvent = (name: string) => ({
  phasedRegistrationNames: { bubbled: `on${name}`, captured: `on${name}Capture` },
});
const bubblingEventTypes = Object.fromEntries(
  ['TouchStart', 'TouchEnd', 'Click', 'Change'].map((name) => [
    `top${name}`,
    createPhasedEvent(name),
  ]),
);

const load = (name: string) => jest.requireActual(`react-native/Libraries/Renderer/${name}`);
let surface = 0;

/** Renders with the phones' own renderer which, unlike the test renderer, decides which view receives a touch. */
export async function renderOnPhone(element: ReactElement): Promise<void> {
  const { register } = load('shims/ReactNativeViewConfigRegistry');
  if (surface === 0) {
    for (const uiViewClassName of ['View', 'Text', 'TextInput'])
      register(uiViewClassName, () => ({
        uiViewClassName,
        validAttributes: {},
        bubblingEventTypes,
      }));
  }
  // In Jest, `measure` never calls back. The keypad is the only view that these tests measure
  const { default: views } = jest.requireActual('@react-native/jest-preset/jest/MockNativeMethods');
  views.measure.mockImplementation((onMeasured: (...position: number[]) => void) =>
    onMeasured(0, 0, 0, 0, KEYPAD.left, KEYPAD.top),
  );
  surface += 1;
  await act(async () => {
    load('implementations/ReactFabric-dev').render(element, surface, null, true);
  });
}

export const unmountFromPhone = () =>
  act(async () => load('implementations/ReactFabric-dev').stopSurface(surface));

const styleOf = ({ fiber }: View) => StyleSheet.flatten(fiber.memoizedProps.style) as ViewStyle;

/** Finds a key by its label and computes its position. "#" is a point beside the keypad, in the area around it. */
function findKey(label: string): Key {
  const [area] = renderedViews;
  const pad = area!.children[0]!;
  if (label === '#') return { label, fiber: area!.fiber, left: 0, top: 0 };
  for (const [row, keys] of pad.children.entries()) {
    for (const [column, key] of keys.children.entries()) {
      if (key.fiber.memoizedProps.accessibilityLabel !== label) continue;
      const { width, height } = styleOf(key) as { width: number; height: number };
      const left = KEYPAD.left + column * (width + Number(styleOf(keys).columnGap));
      return {
        label,
        fiber: key.fiber,
        left,
        top: KEYPAD.top + row * (height + Number(styleOf(pad).gap)),
      };
    }
  }
  throw new Error(`No key ${label}`);
}

const isRendered = (fiber: Fiber, views = renderedViews): boolean =>
  views.some((view) => view.fiber === fiber || isRendered(fiber, view.children));

/** Phones report touches without a target once the touched view has gone. */
const dispatchTouchTo = ({ fiber }: Key, type: string, event: object) =>
  dispatchEvent(isRendered(fiber) ? fiber : null, type, event);

function dispatchTo(label: string, type: string, event: object, views = renderedViews): void {
  for (const { fiber, children } of views) {
    if (fiber.memoizedProps.accessibilityLabel === label) dispatchEvent(fiber, type, event);
    dispatchTo(label, type, event, children);
  }
}

/** Simulates typing with the phone's keyboard. */
export const typeInto = (label: string) => dispatchTo(label, 'topChange', { text: 'a' });

/** On Android, screen readers send a click without any touch. */
export const pressWithScreenReader = (label: string) => dispatchTo(label, 'topClick', {});

/** Simulates the touch events of each system (`JSTouchDispatcher.kt`, `RCTSurfaceTouchHandler.mm`). */
export class Fingers {
  private held: Finger[] = [];
  /** Until all fingers are up, Android sends events to the view under the first one. */
  private first?: Key;

  constructor(private readonly os: string) {}

  /** Puts down several fingers at the same time. */
  down(...labels: string[]): void {
    const fingers = labels.map((label) => {
      const key = findKey(label);
      const ids = this.held.map(({ identifier }) => identifier);
      const identifier = [0, 1, 2].find((id) => !ids.includes(id))!;
      const finger = { identifier, key, pageX: key.left + 5, pageY: key.top + 50 };
      this.held.push(finger);
      if (this.os === 'android') this.dispatchTouch('topTouchStart', [finger]);
      return finger;
    });
    if (this.os === 'ios') this.dispatchTouch('topTouchStart', fingers);
  }

  up(label: string): void {
    const finger = this.held.find(({ key }) => key.label === label)!;
    this.held = this.held.filter((other) => other !== finger);
    this.dispatchTouch('topTouchEnd', [finger]);
    if (this.held.length === 0) this.first = undefined;
  }

  private dispatchTouch(type: string, changed: Finger[]): void {
    this.first ??= changed[0]!.key;
    // On Android all positions are relative to the view under the finger that has been down longest
    const oldest = (this.held[0] ?? changed[0]!).key;
    const describe = ({ key, ...finger }: Finger) => {
      const { left, top } = this.os === 'ios' ? key : oldest;
      return { ...finger, locationX: finger.pageX - left, locationY: finger.pageY - top };
    };
    const touches = this.held.map(describe);
    const changedTouches = changed.map(describe);
    const event = { ...changedTouches[0], touches, changedTouches };
    if (this.os === 'android') return dispatchTouchTo(this.first, type, event);
    for (const key of new Set(changed.map((finger) => finger.key))) {
      const targetTouches = this.held.filter((finger) => finger.key === key).map(describe);
      dispatchTouchTo(key, type, { ...event, targetTouches });
    }
  }
}
