import { Text } from 'react-native';

export function SecuritySetupScreen() {
  return <Text>SecuritySetupScreen</Text>;
}
