/*
 * Leads through two steps on one screen: importing from a Ledger, then finding accounts rekeyed to
 * the imported ones. `isDiscovering` picks the step and with it the title, the content and what
 * the back button does. The import process is created above both steps, so its state outlives the
 * switch: the second step reads the last imported accounts from it, and going back finds it still
 * there.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';

import { SheetBackground } from '@/components/ui/overlays/SheetBackground';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { LedgerConnectionModal } from '@/components/ledger/LedgerConnectionModal';
import { useBackToClose } from '@/platform/input/backToClose';
import { ModalScreenSheets } from '@/platform/views/ModalScreenSheets';
import type { RouteParamList } from '@/navigation/routes';
import { ImportView } from './ImportView';
import { useImportDialogs } from './process/useImportDialogs';
import { useImportProcess } from './process/useImportProcess';
import { AuthAccountDiscovery } from '@/screens/onboarding/rekeyed/AuthAccountDiscovery';

/** Imports the accounts of a Ledger, and then the accounts that are rekeyed to them. */
export function LedgerAccountImportScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'LedgerAccountImport'>>();
  // The route may come without params, which counts as no first run.
  const isFirstRun = params?.isOnboarding === true;
  const [isDiscovering, setDiscovering] = useState(false);
  // The dialogs come first because the process needs their `showImported`. In turn, they receive
  // the function that opens the second step.
  const dialogs = useImportDialogs(isFirstRun, () => setDiscovering(true));
  const process = useImportProcess(dialogs.showImported);
  const backToImport = () => setDiscovering(false);
  // The header's back button gets the same function during discovery, so both lead to the import
  // step.
  useBackToClose(isDiscovering, backToImport);

  return (
    <ModalScreenSheets>
      <SheetBackground>
        <Screen>
          <UniversalHeader
            title={isDiscovering ? 'Find Rekeyed Accounts' : 'Import from Ledger'}
            showBackButton
            onBackPress={isDiscovering ? backToImport : dialogs.leave}
            showAccountSelector={false}
          />
          {isDiscovering ? (
            <AuthAccountDiscovery
              ledgerAccounts={process.importer.lastImported}
              onImportComplete={dialogs.showAllDone}
              onSkip={dialogs.skipDiscovery}
            />
          ) : (
            <ImportView
              process={process}
              onContinue={isFirstRun && process.hasAccounts ? dialogs.finish : undefined}
            />
          )}
        </Screen>
        <LedgerConnectionModal {...process.connectionSheet} />
      </SheetBackground>
    </ModalScreenSheets>
  );
}
