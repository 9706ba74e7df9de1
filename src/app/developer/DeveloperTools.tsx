import { OpenScreenFromUrl } from './OpenScreenFromUrl';
import { EnvironmentLabel } from './EnvironmentLabel';

/** What only development builds have. */
export function DeveloperTools() {
  return (
    <>
      <OpenScreenFromUrl />
      <EnvironmentLabel />
    </>
  );
}
