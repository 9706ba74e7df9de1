import { act } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';

/** What the renderer knows a view by. */
interface Fiber {
  type: unknown;
  stateNode: unknown;
  /** Of what lies around it. */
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
  fiber: Fiber;
  left: number;
  top: number;
}

function viewAround({ return: outer }: Fiber): Fiber | null {
  return !outer || typeof outer.type === 'string' ? outer : viewAround(outer);
}

/** Where the layout puts a keypad. */
const PAD = { left: 50, top: 400 };

const INSIDE = 16;
const ELSEWHERE = 1;

const mockDom = {
  linkRootNode: () => ({}),
  getParentNode: ({ fiber }: View) => viewAround(fiber),
  compareDocumentPosition(outer: View, { fiber }: View): number {
    for (let view = viewAround(fiber); view; view = viewAround(view))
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

let send: (fiber: Fiber, type: string, event: object) => void;
let drawn: View[] = [];

// Has to be there before anything loads the renderer, which keeps these functions
Object.assign((globalThis as unknown as { nativeFabricUIManager: object }).nativeFabricUIManager, {
  registerEventHandler: (handler: typeof send) => (send = handler),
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
  completeRoot: (_root: number, set: View[]) => (drawn = set),
  setIsJSResponder: () => {},
});

const phased = (name: string) => ({
  phasedRegistrationNames: { bubbled: `on${name}`, captured: `on${name}Capture` },
});
const bubblingEventTypes = Object.fromEntries(
  ['TouchStart', 'TouchEnd', 'Click', 'Change'].map((name) => [`top${name}`, phased(name)]),
);

const load = (name: string) => jest.requireActual(`react-native/Libraries/Renderer/${name}`);
let surface = 0;

/** Shows something by the phones' own renderer. It decides who hears of a touch; that of the other tests doesn't. */
export async function showOnPhone(element: ReactElement): Promise<void> {
  const { register } = load('shims/ReactNativeViewConfigRegistry');
  if (surface === 0) {
    for (const uiViewClassName of ['View', 'Text', 'TextInput'])
      register(uiViewClassName, () => ({
        uiViewClassName,
        validAttributes: {},
        bubblingEventTypes,
      }));
  }
  // The views of all tests measure nothing; here only a keypad is measured
  const { default: views } = jest.requireActual('@react-native/jest-preset/jest/MockNativeMethods');
  views.measure.mockImplementation((onMeasured: (...place: number[]) => void) =>
    onMeasured(0, 0, 0, 0, PAD.left, PAD.top),
  );
  surface += 1;
  await act(async () => {
    load('implementations/ReactFabric-dev').render(element, surface, null, true);
  });
}

export const clearPhone = () =>
  act(async () => load('implementations/ReactFabric-dev').stopSurface(surface));

const styleOf = ({ fiber }: View) => StyleSheet.flatten(fiber.memoizedProps.style) as ViewStyle;

/** Where the layout puts a key. "#" is beside them all, on what stands around the keypad. */
function findKey(label: string): Key {
  const [area] = drawn;
  const pad = area!.children[0]!;
  if (label === '#') return { fiber: area!.fiber, left: 0, top: 0 };
  for (const [row, keys] of pad.children.entries()) {
    for (const [column, key] of keys.children.entries()) {
      if (key.fiber.memoizedProps.accessibilityLabel !== label) continue;
      const { width, height } = styleOf(key) as { width: number; height: number };
      const left = PAD.left + column * (width + Number(styleOf(keys).columnGap));
      return { fiber: key.fiber, left, top: PAD.top + row * (height + Number(styleOf(pad).gap)) };
    }
  }
  throw new Error(`No key ${label}`);
}

/** As the keyboard of the phone does it. */
export function typeInto(label: string, views = drawn): void {
  for (const { fiber, children } of views) {
    if (fiber.memoizedProps.accessibilityLabel === label) send(fiber, 'topChange', { text: 'a' });
    typeInto(label, children);
  }
}

/** Fingers as a phone tells of them: `JSTouchDispatcher.kt`, `RCTSurfaceTouchHandler.mm`. */
export class Fingers {
  private held: Finger[] = [];
  /** Android names the view under the first finger until all have left. */
  private first?: Key;

  constructor(private readonly os: string) {}

  /** All of them in one moment. */
  down(...labels: string[]): void {
    const fingers = labels.map((label) => {
      const key = findKey(label);
      const ids = this.held.map(({ identifier }) => identifier);
      const identifier = [0, 1, 2].find((id) => !ids.includes(id))!;
      const finger = { identifier, key, pageX: key.left + 5, pageY: key.top + 50 };
      this.held.push(finger);
      if (this.os === 'android') this.tell('topTouchStart', [finger]);
      return finger;
    });
    if (this.os === 'ios') this.tell('topTouchStart', fingers);
  }

  up(label: string): void {
    const { fiber } = findKey(label);
    const finger = this.held.find(({ key }) => key.fiber === fiber)!;
    this.held = this.held.filter((other) => other !== finger);
    this.tell('topTouchEnd', [finger]);
    if (this.held.length === 0) this.first = undefined;
  }

  /** As a screen reader does it. */
  press(label: string): void {
    send(findKey(label).fiber, 'topClick', {});
  }

  private tell(type: string, changed: Finger[]): void {
    this.first ??= changed[0]!.key;
    // Android tells where all are on the view under the one that has been down longest
    const oldest = (this.held[0] ?? changed[0]!).key;
    const describe = ({ key, ...finger }: Finger) => {
      const { left, top } = this.os === 'ios' ? key : oldest;
      return { ...finger, locationX: finger.pageX - left, locationY: finger.pageY - top };
    };
    const touches = this.held.map(describe);
    const changedTouches = changed.map(describe);
    const event = { ...changedTouches[0], touches, changedTouches };
    if (this.os === 'android') return send(this.first.fiber, type, event);
    for (const key of new Set(changed.map((finger) => finger.key))) {
      const targetTouches = this.held.filter((finger) => finger.key === key).map(describe);
      send(key.fiber, type, { ...event, targetTouches });
    }
  }
}
