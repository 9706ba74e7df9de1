import { Text } from 'react-native';

export function SecuritySettingsScreen() {
  return <Text>SecuritySettingsScreen</Text>;
}
