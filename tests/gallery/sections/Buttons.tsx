import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Row, Section } from './Section';

const press = () => {};
const variants = ['primary', 'secondary', 'ghost', 'danger', 'ghostDanger'] as const;

export const Buttons = () => (
  <Section title="Buttons">
    {variants.map((variant) => (
      <Row key={variant}>
        <GlassButton variant={variant} label="Send" icon="arrow-up" onPress={press} />
        <GlassButton variant={variant} label="Loading" loading onPress={press} />
        <GlassButton variant={variant} label="Sending..." loading onPress={press} />
        <GlassButton variant={variant} label="Disabled" disabled onPress={press} />
      </Row>
    ))}
    <Row>
      <GlassButton size="sm" label="Small" icon="copy" onPress={press} />
      <GlassButton size="md" label="Medium" pill onPress={press} />
      <GlassButton size="lg" label="Large" onPress={press} />
    </Row>
    <Row>
      <GlassButton
        variant="secondary"
        tint="#30D158"
        label="Tinted"
        icon="swap-horizontal"
        iconPosition="right"
        onPress={press}
      />
      <GlassButton variant="secondary" glow label="Glowing" onPress={press} />
      <GlassButton
        variant="secondary"
        icon="settings-outline"
        accessibilityLabel="Settings"
        onPress={press}
      />
    </Row>
    <ButtonRow>
      <GlassButton fullWidth variant="secondary" label="Cancel" onPress={press} />
      <GlassButton fullWidth label="Confirm & Send" onPress={press} />
    </ButtonRow>
    <GlassButton fullWidth size="lg" glow label="Full width" onPress={press} />
    <GlassButton
      fullWidth
      variant="secondary"
      label="A label that is much too long for the one line of a narrow phone"
      onPress={press}
    />
  </Section>
);
