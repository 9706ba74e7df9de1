import { Icon } from '@/components/ui/Icon';
import { useThemeColors } from '@/theme/useTheme';

/** Shows whether a row is selected, or can't be selected. */
export function CheckCircle({ mark }: { mark: 'selected' | 'unselected' | 'locked' }) {
  const { primary, textMuted } = useThemeColors();
  const names = {
    selected: 'checkmark-circle',
    unselected: 'ellipse-outline',
    locked: 'lock-closed',
  } as const;
  return <Icon name={names[mark]} size={24} color={mark === 'selected' ? primary : textMuted} />;
}
