import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import { StyleSheet, type ViewStyle } from 'react-native';

const VIGNETTE = 0.65;

type GradientLayer = Pick<LinearGradientProps, 'colors' | 'locations' | 'start' | 'end'> & {
  place: ViewStyle;
};

const top = { x: 0.5, y: 0 };
const bottom = { x: 0.5, y: 1 };
const left = { x: 0, y: 0.5 };
const right = { x: 1, y: 0.5 };

/** Gradients at the sides and in the corners, in a colour that contrasts with the text. */
function vignette(dark: boolean): GradientLayer[] {
  const shadeColor = (alpha: number) =>
    dark ? `rgba(0, 0, 0, ${alpha})` : `rgba(255, 255, 255, ${alpha})`;
  const side = [shadeColor(VIGNETTE), shadeColor(VIGNETTE * 0.3), shadeColor(0)] as const;
  const corner = [shadeColor(VIGNETTE), shadeColor(0)] as const;
  // Transparent from the middle on, so that the edges of the square are invisible
  const cornerGradient = { colors: corner, locations: [0, 0.5] } as const;
  const square = { width: 150, height: 150 };
  return [
    { place: { left: 0, top: 0, bottom: 0, width: 80 }, colors: side, start: left, end: right },
    { place: { right: 0, top: 0, bottom: 0, width: 80 }, colors: side, start: right, end: left },
    {
      place: { ...square, left: 0, top: 0 },
      ...cornerGradient,
      start: { x: 0, y: 0 },
      end: { x: 1, y: 1 },
    },
    {
      place: { ...square, right: 0, top: 0 },
      ...cornerGradient,
      start: { x: 1, y: 0 },
      end: { x: 0, y: 1 },
    },
    {
      place: { ...square, left: 0, bottom: 0 },
      ...cornerGradient,
      start: { x: 0, y: 1 },
      end: { x: 1, y: 0 },
    },
    {
      place: { ...square, right: 0, bottom: 0 },
      ...cornerGradient,
      start: { x: 1, y: 1 },
      end: { x: 0, y: 0 },
    },
  ];
}

const fades = (dark: boolean): GradientLayer[] => [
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

/** Gradients over the background picture that keep texts near the edges readable. */
export const PictureGradients = ({ dark }: { dark: boolean }) =>
  [...fades(dark), ...vignette(dark)].map(({ place, ...gradient }, index) => (
    <LinearGradient key={index} {...gradient} style={[styles.gradient, place]} />
  ));

const styles = StyleSheet.create({ gradient: { position: 'absolute' } });
