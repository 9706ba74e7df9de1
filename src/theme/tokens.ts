export const spacing = { xs: 4, sm: 8, md: 16, lg: 24, xl: 32, xxl: 48 };

export const borderRadius = { sm: 8, md: 12, lg: 16, xl: 24, xxl: 32, pill: 9999 };

export interface TextStyle {
  fontSize: number;
  fontWeight: '400' | '500' | '600' | '700';
  lineHeight: number;
  letterSpacing: number;
  /** All digits have the same width, so that amounts line up and don't move when they change. */
  fontVariant: 'tabular-nums'[];
}

const style = (
  fontSize: number,
  fontWeight: TextStyle['fontWeight'],
  lineHeight: number,
  letterSpacing: number,
): TextStyle => ({
  fontSize,
  fontWeight,
  lineHeight,
  letterSpacing,
  fontVariant: ['tabular-nums'],
});

export const typography = {
  display: style(48, '700', 56, -0.5),
  heading1: style(32, '700', 40, -0.3),
  heading2: style(24, '600', 32, -0.2),
  heading3: style(20, '600', 28, 0),
  body: style(16, '400', 24, 0),
  bodySmall: style(14, '400', 20, 0),
  caption: style(12, '500', 16, 0.3),
  mono: style(14, '500', 20, 0.5),
};

/** The largest text size that applies to titles and digits, which are large already, and to texts that have no more room. */
export const MAX_FONT_SCALE = 1.3;
/** The same for button labels, for amounts, and for texts that would push away the keys or buttons which they explain. */
export const MAX_LABEL_SCALE = 2;

export const animation = {
  duration: { instant: 100, fast: 150, normal: 250, slow: 400 },
  spring: { damping: 20, stiffness: 200, mass: 1 },
};
