import { Text } from 'react-native';

export function UniversalTransactionSigningScreen() {
  return <Text>UniversalTransactionSigningScreen</Text>;
}
