import { act } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import { TouchScreen } from './TouchScreen';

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
function findKey(label: string) {
  const [area] = renderedViews;
  const pad = area!.children[0]!;
  if (label === '#') return { view: area!.fiber, left: 0, top: 0 };
  for (const [row, keys] of pad.children.entries()) {
    for (const [column, key] of keys.children.entries()) {
      if (key.fiber.memoizedProps.accessibilityLabel !== label) continue;
      const { width, height } = styleOf(key) as { width: number; height: number };
      const left = KEYPAD.left + column * (width + Number(styleOf(keys).columnGap));
      return {
        view: key.fiber,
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
const dispatchTouchTo = (fiber: Fiber, type: string, event: object) =>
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

/** Fingers on the keys with these labels. */
export class Fingers {
  private readonly touched = new Map<string, Fiber>();
  private readonly screen: TouchScreen<Fiber>;

  constructor(os: string) {
    this.screen = new TouchScreen(os, dispatchTouchTo);
  }

  /** Puts down several fingers at the same time. */
  down(...labels: string[]): void {
    const keys = labels.map(findKey);
    for (const [i, label] of labels.entries()) this.touched.set(label, keys[i]!.view);
    this.screen.down(...keys.map((key) => ({ ...key, pageX: key.left + 5, pageY: key.top + 50 })));
  }

  /** Lifts several fingers at the same time. */
  up(...labels: string[]): void {
    this.screen.up(...labels.map((label) => this.touched.get(label)!));
  }
}
