import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { SignerModeBanner } from '@/components/shell/SignerModeBanner';
import { Section } from './Section';

export const Codes = () => (
  <Section title="Codes">
    <AnimatedQRCode data="A short text" />
    <AnimatedQRCode data={'A long text. '.repeat(100)} />
    <AnimatedQRCode data="" />
    <SignerModeBanner onScanPress={() => {}} />
  </Section>
);
