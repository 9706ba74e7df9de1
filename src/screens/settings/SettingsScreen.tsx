import { Text } from 'react-native';

export function SettingsScreen() {
  return <Text>SettingsScreen</Text>;
}
