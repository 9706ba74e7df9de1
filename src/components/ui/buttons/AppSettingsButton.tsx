import { openAppSettings } from '@/platform/device/appSettings';
import { GlassButton } from './GlassButton';

/** For a permission that the user has denied: phones don't ask for it again. */
export function AppSettingsButton() {
  if (!openAppSettings) return null;
  return (
    <GlassButton
      variant="secondary"
      size="sm"
      label="Open Settings"
      onPress={() => void openAppSettings?.()}
    />
  );
}
