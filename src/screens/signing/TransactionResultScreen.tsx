import { Text } from 'react-native';

export function TransactionResultScreen() {
  return <Text>TransactionResultScreen</Text>;
}
