import { ButtonRow } from './ButtonRow';
import { GlassButton, type GlassButtonProps } from './GlassButton';

type Action = Required<Pick<GlassButtonProps, 'icon' | 'label' | 'onPress'>>;

/** Buttons for the actions of a screen, labelled with a single word each. The first one is the primary action. */
export const ActionRow = ({ actions }: { actions: Action[] }) => (
  <ButtonRow>
    {actions.map((action, index) => (
      <GlassButton
        {...action}
        key={action.label}
        pill
        fullWidth
        variant={index === 0 ? 'primary' : 'secondary'}
        labelStyle={{ fontSize: 14 }}
      />
    ))}
  </ButtonRow>
);
