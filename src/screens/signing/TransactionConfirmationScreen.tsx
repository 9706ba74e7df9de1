import { Text } from 'react-native';

export function TransactionConfirmationScreen() {
  return <Text>TransactionConfirmationScreen</Text>;
}
