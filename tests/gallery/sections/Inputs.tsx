/*
 * Shows text fields in different states, from icons and helper text to errors, floating labels and
 * sizes. They go through a small wrapper that holds the typed text, so they can be edited although
 * nothing outside stores their values.
 */
import { useState } from 'react';
import { GlassInput, type GlassInputProps } from '@/components/ui/inputs/GlassInput';
import { Section } from './Section';

/**
 * `value` is just the initial text, as `useState` ignores later changes of it. An `onChangeText`
 * among the props is overridden, because the wrapper's own comes after the spread.
 */
function Field({ value: first = '', ...props }: GlassInputProps) {
  const [value, setValue] = useState(first);
  return <GlassInput {...props} value={value} onChangeText={setValue} />;
}

export const Inputs = () => (
  <Section title="Text fields">
    <Field label="Recipient" placeholder="Address or name" leftIcon="person-outline" />
    <Field label="Amount" value="12.5" clearButton helperText="Available: 1,250.00 ZUN" />
    <Field label="Amount" value="9999" error errorMessage="More than you have" />
    <Field
      label="Password"
      value="secret"
      secureTextEntry
      rightIcon="eye-outline"
      rightIconLabel="Show password"
      onRightIconPress={() => {}}
    />
    <Field label="Floating label" floatingLabel />
    <Field label="Raised label" floatingLabel value="With text" leftIcon="search" />
    <Field size="sm" placeholder="Small" accessibilityLabel="Small" />
    <Field size="lg" placeholder="Large" accessibilityLabel="Large" />
  </Section>
);
