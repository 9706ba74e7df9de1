import { Text } from 'react-native';

export function CreateAccountScreen() {
  return <Text>CreateAccountScreen</Text>;
}
