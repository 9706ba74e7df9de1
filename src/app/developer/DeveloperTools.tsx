import { DeveloperDoor } from './DeveloperDoor';
import { WorldMark } from './WorldMark';

/** What only development builds have. */
export function DeveloperTools() {
  return (
    <>
      <DeveloperDoor />
      <WorldMark />
    </>
  );
}
