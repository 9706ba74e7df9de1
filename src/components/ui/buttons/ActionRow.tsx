import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { ButtonRow } from './ButtonRow';
import { GlassButton, type GlassButtonProps } from './GlassButton';

/** With less room for text, three words share the line of a phone only without their icons. */
const ROOM_FOR_ICONS = 360;

type Action = Required<Pick<GlassButtonProps, 'icon' | 'label' | 'onPress'>>;

/** What can be done here, in a word each. The first is what most come for. */
export function ActionRow({ actions }: { actions: Action[] }) {
  const hasIcons = useScaledWidth() >= ROOM_FOR_ICONS || actions.length < 3;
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
