import { ListRow } from './ListRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import { useThemeColors } from '@/theme/useTheme';

interface ChoiceRowProps {
  icon: IconName;
  title: string;
  text: string;
  /** Highlights the row, with a check mark. */
  isCurrent?: boolean;
  onPress?: () => void;
}

/** A card for one of several choices. */
export function ChoiceRow({ icon, title, text, isCurrent = false, onPress }: ChoiceRowProps) {
  const { primary, textSecondary } = useThemeColors();
  return (
    <GlassCard
      borderColor={isCurrent ? primary : undefined}
      onPress={onPress}
      {...(onPress && {
        accessibilityLabel: isCurrent ? `${title}, current` : title,
        accessibilityHint: text,
      })}
    >
      <ListRow
        picture={<Icon name={icon} size={24} color={isCurrent ? primary : textSecondary} />}
        title={title}
        subtitle={text}
        wraps
        right={isCurrent && <Icon name="checkmark-circle" size={24} color={primary} />}
      />
    </GlassCard>
  );
}
