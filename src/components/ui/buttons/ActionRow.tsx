import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { ButtonRow } from './ButtonRow';
import { GlassButton, type GlassButtonProps } from './GlassButton';

/** Below this scaled width, three buttons fit side by side only without their icons. */
const MIN_WIDTH_FOR_ICONS = 360;

type Action = Required<Pick<GlassButtonProps, 'icon' | 'label' | 'onPress'>>;

/** Buttons for the actions of a screen, labelled with a single word each. The first one is the primary action. */
export function ActionRow({ actions }: { actions: Action[] }) {
  const hasIcons = useScaledWidth() >= MIN_WIDTH_FOR_ICONS || actions.length < 3;
  return (
    <ButtonRow hasShortLabels>
      {actions.map(({ icon, ...action }, index) => (
        <GlassButton
          {...action}
          key={action.label}
          pill
          fullWidth
          variant={index === 0 ? 'primary' : 'secondary'}
          icon={hasIcons ? icon : undefined}
          labelStyle={{ fontSize: hasIcons ? 14 : 13 }}
        />
      ))}
    </ButtonRow>
  );
}
