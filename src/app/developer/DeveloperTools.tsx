import { OpenScreenFromUrl } from './OpenScreenFromUrl';
import { EnvironmentLabel } from './EnvironmentLabel';

/** Only included in development builds. */
export function DeveloperTools() {
  return (
    <>
      <OpenScreenFromUrl />
      <EnvironmentLabel />
    </>
  );
}
