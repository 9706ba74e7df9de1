import { Text } from 'react-native';

export function ReceiveScreen() {
  return <Text>ReceiveScreen</Text>;
}
