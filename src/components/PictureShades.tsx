/*
 * Darkens and tints the edges of a picture with stacked gradients, each placed absolutely against
 * the parent. Sides and corners are constants built once at load, while the top and bottom fades
 * depend on the theme and are built on each render. The component joins them into one list and
 * renders a `LinearGradient` per entry.
 */
import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import { StyleSheet, type ViewStyle } from 'react-native';

const VIGNETTE = 0.65;
const black = (alpha: number) => `rgba(0, 0, 0, ${alpha})`;
/**
 * The stops are spread evenly, so over a width of 80 the black goes from 0.65 at the edge to 0.195
 * at 40 and to 0 at 80.
 */
const side = [black(VIGNETTE), black(VIGNETTE * 0.3), black(0)] as const;
const corner = [black(VIGNETTE), black(0)] as const;

type Shade = Pick<LinearGradientProps, 'colors' | 'start' | 'end'> & { place: ViewStyle };

const top = { x: 0.5, y: 0 };
const bottom = { x: 0.5, y: 1 };
const left = { x: 0, y: 0.5 };
const right = { x: 1, y: 0.5 };

const sides: Shade[] = [
  { place: { left: 0, top: 0, bottom: 0, width: 80 }, colors: side, start: left, end: right },
  { place: { right: 0, top: 0, bottom: 0, width: 80 }, colors: side, start: right, end: left },
];

const corners: Shade[] = [
  { place: { left: 0, top: 0 }, start: { x: 0, y: 0 }, end: { x: 1, y: 1 } },
  { place: { right: 0, top: 0 }, start: { x: 1, y: 0 }, end: { x: 0, y: 1 } },
  { place: { left: 0, bottom: 0 }, start: { x: 0, y: 1 }, end: { x: 1, y: 0 } },
  { place: { right: 0, bottom: 0 }, start: { x: 1, y: 1 }, end: { x: 0, y: 0 } },
].map(({ place, ...direction }) => ({
  ...direction,
  place: { ...place, width: 150, height: 150 },
  colors: corner,
}));

/**
 * Both ends of a fade share one RGB value and differ in alpha alone, so the tint stays the same
 * while it thins out.
 */
const fades = (dark: boolean): Shade[] => [
  {
    place: { left: 0, right: 0, top: 0, height: 120 },
    colors: dark
      ? ['rgba(10, 10, 15, 0.7)', 'rgba(10, 10, 15, 0)']
      : ['rgba(255, 255, 255, 0.5)', 'rgba(255, 255, 255, 0)'],
    start: top,
    end: bottom,
  },
  {
    place: { left: 0, right: 0, bottom: 0, height: 160 },
    colors: dark
      ? ['rgba(10, 10, 15, 0)', 'rgba(10, 10, 15, 0.9)']
      : ['rgba(245, 245, 247, 0)', 'rgba(245, 245, 247, 0.85)'],
    start: top,
    end: bottom,
  },
];

/** Fades and a vignette over the picture, so that what lies at the edges stands out from it. */
export function PictureShades({ dark }: { dark: boolean }) {
  const [topFade, bottomFade] = fades(dark);
  // Later entries are drawn over earlier ones. The index can serve as key because the list has a
  // fixed length and order.
  return [topFade!, ...sides, bottomFade!, ...corners].map(({ place, ...gradient }, index) => (
    <LinearGradient key={index} {...gradient} style={[styles.shade, place]} />
  ));
}

const styles = StyleSheet.create({ shade: { position: 'absolute' } });
