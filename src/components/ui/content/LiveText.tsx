import { Children } from 'react';
import { Text, type TextProps } from 'react-native';
import { useLiveRegion } from '@/components/hooks/useLiveRegion';

/** A text that screen readers say when it appears or changes, such as a result or an error. Never for secrets. */
export function LiveText(props: TextProps) {
  const region = useLiveRegion(Children.toArray(props.children).join(''));
  return <Text {...region} {...props} />;
}
