import { Icon } from '@/components/ui/Icon';
import { useThemeColors } from '@/theme/useTheme';

/** Says whether a row is chosen, or can't be. */
export function CheckCircle({ mark }: { mark: 'chosen' | 'open' | 'locked' }) {
  const { primary, textMuted } = useThemeColors();
  const names = {
    chosen: 'checkmark-circle',
    open: 'ellipse-outline',
    locked: 'lock-closed',
  } as const;
  return <Icon name={names[mark]} size={24} color={mark === 'chosen' ? primary : textMuted} />;
}
