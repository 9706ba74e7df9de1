import { loadYoga, type Node, type Yoga } from 'yoga-layout/load';
import type { View } from './Screen';

/** A small phone, as many have, with three buttons below the app. */
export const size = { width: 360, height: 640 };
export const insets = { top: 24, left: 0, right: 0, bottom: 48 };

let yoga: Yoga;
/** Must have resolved before the first app starts. */
export const layoutIsLoaded = loadYoga().then((loaded) => void (yoga = loaded));

interface Size {
  width: number;
  height: number;
}

export interface Frame extends Size {
  /** In the view's parent. */
  x: number;
  y: number;
  /** In the window, scrolled to the start. */
  left: number;
  top: number;
}

const capitalise = (name: string) => name[0]!.toUpperCase() + name.slice(1);

/** Yoga counts these words from 0. */
const words: Record<string, string[]> = {
  flexDirection: ['column', 'column-reverse', 'row', 'row-reverse'],
  justifyContent: 'flex-start center flex-end space-between space-around space-evenly'.split(' '),
  flexWrap: ['nowrap', 'wrap', 'wrap-reverse'],
  overflow: ['visible', 'hidden', 'scroll'],
  display: ['flex', 'none', 'contents'],
  position: ['static', 'relative', 'absolute'],
};
for (const name of ['alignItems', 'alignSelf', 'alignContent'])
  words[name] = ['auto', 'flex-start', 'center', 'flex-end', 'stretch', 'baseline'];

/** The function of a Yoga node that sets a length, and its first argument. */
const lengths: Record<string, [setter: string, edge?: number]> = {};
for (const name of ['width', 'height', 'minWidth', 'minHeight', 'maxWidth', 'maxHeight'])
  lengths[name] = [`set${capitalise(name)}`];
for (const name of ['flex', 'flexGrow', 'flexShrink', 'flexBasis', 'aspectRatio'])
  lengths[name] = [`set${capitalise(name)}`];
['columnGap', 'rowGap', 'gap'].forEach((name, i) => (lengths[name] = ['setGap', i]));
['Left', 'Top', 'Right', 'Bottom', 'Start', 'End', 'Horizontal', 'Vertical', ''].forEach(
  (edge, i) => {
    lengths[`margin${edge}`] = ['setMargin', i];
    lengths[`padding${edge}`] = ['setPadding', i];
    lengths[`border${edge}Width`] = ['setBorder', i];
    if (i < 6) lengths[edge.toLowerCase()] = ['setPosition', i];
  },
);

function applyStyle(node: any, style: Record<string, any>): void {
  for (const [name, value] of Object.entries(style)) {
    if (value === null || value === undefined || typeof value === 'object') continue;
    const setter = `set${capitalise(name === 'position' ? 'positionType' : name)}`;
    if (name in words) node[setter](words[name]!.indexOf(value));
    const [setLength, edge] = lengths[name] ?? [];
    if (setLength) node[setLength](...(edge === undefined ? [value] : [edge, value]));
  }
}

const isText = ({ type }: View) => type === 'RCTText' || type === 'RCTSelectableText';
const isField = ({ type }: View) => type.includes('TextInput');
export const isWindow = ({ type }: View) =>
  type === 'ModalHostView' || type === 'RNSFullWindowOverlay';

/** `SafeAreaViewShadowNode` adds the bars of the system to the view's own padding. */
function safeAreaPadding({ props }: View): Record<string, number> {
  const { edges, padding = 0, paddingVertical = padding, paddingHorizontal = padding } = props;
  const paddings = Object.entries(insets).map(([edge, inset]) => {
    const name = `padding${capitalise(edge)}`;
    const own = props[name] ?? (/top|bottom/.test(edge) ? paddingVertical : paddingHorizontal);
    return [name, edges?.[edge] === 'off' ? own : own + inset];
  });
  return Object.fromEntries(paddings);
}

/**
 * Yoga takes the width of some children as 0, so they stay beside the others: of the only one that can both grow and
 * shrink, and of those with `flex` and an automatic basis.
 */
function neverWraps({ props, children }: View): boolean {
  if (props.flexWrap !== 'wrap' || children.length < 2) return false;
  const styles = children.map((child) => child.props);
  const flexible = styles.filter(
    ({ flex, flexGrow, flexShrink }) => flex || flexGrow || flexShrink,
  );
  return (
    styles.some(({ flex, flexBasis }) => flex && flexBasis === 'auto') ||
    (flexible.length === 1 &&
      flexible.some((style) => style.flexGrow && style.flexShrink && style.flexBasis !== 0))
  );
}

/** Lays views out as phones do, with the engine of React Native. */
export class Layout {
  constructor(
    private readonly os: string,
    private readonly fontScale: number,
  ) {}

  /** The places of the views by their tags. */
  arrange(views: View[]): Map<number, Frame> {
    const config = yoga.Config.create();
    config.setErrata(yoga.ERRATA_ALL);
    config.setPointScaleFactor(3);
    const root = yoga.Node.create(config);
    const nodes = new Map<View, Node>();
    const addNode = (parent: Node, view: View) => {
      const node = yoga.Node.create(config);
      nodes.set(view, node);
      parent.insertChild(node, parent.getChildCount());
      // Android's own padding (`ReactTextInputManager`)
      if (isField(view) && this.os === 'android') applyStyle(node, { paddingVertical: 10.5 });
      applyStyle(node, isWindow(view) ? { position: 'absolute', ...size } : view.props);
      if (view.type === 'RNCSafeAreaView') applyStyle(node, safeAreaPadding(view));
      if (this.measureLeaf(view)) this.letMeasure(node, view);
      else if (!view.type.startsWith('RNSVG')) view.children.forEach((v) => addNode(node, v));
    };
    views.forEach((view) => addNode(root, view));
    root.calculateLayout(size.width, size.height, yoga.DIRECTION_LTR);

    const frames = new Map<number, Frame>();
    const read = (view: View, parent: { left: number; top: number }): void => {
      const node = nodes.get(view);
      if (!node) return;
      const { left: x, top: y, width, height } = node.getComputedLayout();
      const place = isWindow(view)
        ? { left: 0, top: 0 }
        : { left: parent.left + x, top: parent.top + y };
      frames.set(view.tag, { x, y, width, height, ...place });
      for (const child of view.children) read(child, place);
    };
    for (const view of views) read(view, { left: 0, top: 0 });
    root.freeRecursive();
    config.free();
    return frames;
  }

  private letMeasure(node: Node, view: View): void {
    const limit = (mode: number, given: number, wanted: number) => {
      if (mode === yoga.MEASURE_MODE_UNDEFINED) return wanted;
      return mode === yoga.MEASURE_MODE_EXACTLY ? given : Math.min(given, wanted);
    };
    node.setMeasureFunc((width, widthMode, height, heightMode) => {
      const maxWidth = widthMode === yoga.MEASURE_MODE_UNDEFINED ? Infinity : width;
      const wanted = this.measureLeaf(view, maxWidth)!;
      return {
        width: limit(widthMode, width, wanted.width),
        height: limit(heightMode, height, wanted.height),
      };
    });
  }

  /** The size that a view of the system wants. Others have the size of their children. */
  private measureLeaf(view: View, maxWidth = Infinity): Size | undefined {
    if (isText(view)) return this.measureText(view, maxWidth);
    if (isField(view)) return { width: 100, height: this.measureWords(view, 'A')[0]!.height };
    if (/Switch|ProgressBar|ActivityIndicator/.test(view.type)) return { width: 50, height: 28 };
    return undefined;
  }

  private measureText(view: View, maxWidth = Infinity): Size {
    const lines = [{ width: 0, height: 0 }];
    for (const word of this.measureWords(view)) {
      let line = lines.at(-1)!;
      if (line.width > 0 && line.width + word.width > maxWidth)
        lines.push((line = { width: 0, height: 0 }));
      line.width += word.width;
      line.height = Math.max(line.height, word.height);
    }
    const shown = lines.slice(0, view.props.numberOfLines || undefined);
    return {
      width: lines.length > 1 ? maxWidth : lines[0]!.width, // a wrapped text gets the whole width
      height: shown.reduce((height, line) => height + line.height, 0),
    };
  }

  /** An average letter is half as wide as high. */
  private measureWords({ props, children }: View, text = props.text, outer: object = {}): Size[] {
    const style: Record<string, any> = { ...outer, ...props };
    if (children.length > 0)
      return children.flatMap((child) => this.measureWords(child, child.props.text, style));
    const { fontSize = 14, lineHeight = fontSize * 1.18, fontFamily = '' } = style;
    const { allowFontScaling = true, maxFontSizeMultiplier: maxScale } = style;
    const scale = allowFontScaling ? Math.min(this.fontScale, maxScale || Infinity) : 1;
    const isIcon = /\p{Co}/u.test(text);
    const letterWidth = isIcon ? 1 : /mono|menlo/i.test(fontFamily) ? 0.6 : 0.5;
    return (text ?? '').split(/(?<=\s)/).map((word: string) => ({
      width: [...word].length * letterWidth * fontSize * scale,
      height: lineHeight * scale,
    }));
  }

  /** Why nobody could read a text, or touch a button. */
  findProblem(view: View, { top, width, height }: Frame, canScroll: boolean): string | undefined {
    const isBelowBar = top < insets.top - 1 || top + height > size.height - insets.bottom + 1;
    if (view.props.accessibilityRole === 'button' && height > 0 && !canScroll && isBelowBar)
      return 'lies below a bar of the system';
    if (neverWraps(view)) return 'never wraps';
    if (!isText(view)) return undefined;
    const { paddingVertical = 0, paddingTop, paddingBottom } = view.props;
    const room = height - (paddingTop ?? paddingVertical) - (paddingBottom ?? paddingVertical);
    const needed = this.measureText(view, width + 1).height;
    const isSqueezed = width < 1 || room < needed * 0.7;
    return needed > 0 && isSqueezed
      ? `is only ${Math.round(width)} × ${Math.round(height)}`
      : undefined;
  }
}
