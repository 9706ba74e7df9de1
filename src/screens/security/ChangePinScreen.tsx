import { Text } from 'react-native';

export function ChangePinScreen() {
  return <Text>ChangePinScreen</Text>;
}
