import { NavigationContainer } from '@react-navigation/native';
import { View } from 'react-native';
import { FABRadialMenu } from '@/components/shell/FABRadialMenu';
import { Section } from './Section';

export const ActionMenu = () => (
  <Section title="Action menu">
    <View style={{ height: 320 }}>
      <NavigationContainer>
        <FABRadialMenu />
      </NavigationContainer>
    </View>
  </Section>
);
