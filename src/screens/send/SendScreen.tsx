import { Text } from 'react-native';

export function SendScreen() {
  return <Text>SendScreen</Text>;
}
