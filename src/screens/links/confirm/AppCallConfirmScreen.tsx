import { type RouteProp, useRoute } from '@react-navigation/native';
import { StyleSheet } from 'react-native';

import { Note } from '@/components/ui/content/Note';
import { Quotation } from '@/components/ui/content/Quotation';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AppTitle } from '@/screens/links/AppTitle';
import { ZERO_ADDRESS } from '@/services/deeplink/arc0090/types';
import type { AppCallRouteParams } from '@/services/deeplink/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkDisplayName } from '@/services/network/networks';
import { previewRequest } from '@/services/transactions/create/previewRequest';
import type { SigningRequest } from '@/services/transactions/types';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { shortenId } from '@/utils/shortenId';
import { ConfirmationPage } from './ConfirmationPage';
import { applParamsOf, parseMethodSignature, typeText } from './requests';
import { EncodedRow, NotInWallet } from './rows';
import { useLinkFee } from './useLinkFee';

/** Confirms an application call that a link requests. It is always a NoOp call. */
export function AppCallConfirmScreen() {
  const { params: link } = useRoute<RouteProp<RouteParamList, 'AppCallConfirm'>>();
  const { networkId, note } = link;
  const active = useActiveAccount();
  const hasNoSender = link.senderAddress === ZERO_ADDRESS;
  const sender = hasNoSender ? active?.address : link.senderAddress;
  const account = useAccounts().find(({ address }) => address === sender);

  const applParams = sender ? applParamsOf(link, sender) : undefined;
  const summary = `application ${link.appId} on ${getNetworkDisplayName(networkId)}`;
  const request: SigningRequest | undefined = applParams &&
    account && { type: 'appl', account, networkId, applParams, summary };
  const fee = useLinkFee(link, request);

  function prepare(): SigningRequest | undefined {
    if (!request) showDialog('Invalid Box References', 'Failed to decode box references.');
    return request;
  }

  return (
    <ConfirmationPage
      title="Application Call"
      action="Execute"
      modal={{
        title: 'Confirm Application Call',
        message: 'Authenticate to sign this application call transaction',
      }}
      fee={fee}
      transactions={previewRequest({ applParams }, networkId, fee.cost)}
      prepare={account ? prepare : undefined}
      describeSuccess={(id) =>
        `Application call completed successfully.\nTransaction ID: ${shortenId(id)}`
      }
    >
      <DetailCard capitals title="Application">
        <AppTitle appId={link.appId} />
        <DetailRow label="Network" value={getNetworkDisplayName(networkId)} />
      </DetailCard>
      <MethodAndArguments {...link} />
      <References {...link} />
      <DetailCard capitals title="Sender">
        <DetailRow
          label="Address"
          variant={sender ? 'code' : 'muted'}
          value={sender ? formatAddress(sender) : 'None selected'}
        />
        {hasNoSender && (
          <Note icon="information-circle" color="primary">
            Using your active account as sender
          </Note>
        )}
        {sender && !account && <NotInWallet />}
      </DetailCard>
      {!!(!fee.isMinimum || note) && (
        <DetailCard capitals title="Transaction Details">
          {!fee.isMinimum && <DetailRow label="Fee" value={fee.text} />}
          {!!note && (
            <DetailRow label="Note" value={<Quotation numberOfLines={2}>{note}</Quotation>} />
          )}
        </DetailCard>
      )}
      <Note icon="warning" color="warning">
        Application calls can execute smart contract code. Only proceed if you trust the source of
        this request.
      </Note>
    </ConfirmationPage>
  );
}

function MethodAndArguments({ method, args }: AppCallRouteParams) {
  const styles = useThemedStyles(createStyles);
  const parsed = method ? parseMethodSignature(method) : undefined;
  return (
    <>
      {method && (
        <DetailCard capitals title="Method Call">
          <Quotation style={styles.method}>
            {parsed
              ? `${parsed.name}\n(${parsed.types.join(', ')})${parsed.returns && ` → ${parsed.returns}`}`
              : method}
          </Quotation>
        </DetailCard>
      )}
      {args.length > 0 && (
        <DetailCard capitals title={`Arguments (${args.length})`}>
          {args.map((text, i) => (
            <EncodedRow
              key={i}
              label={typeText(parsed?.types[i] ?? '') || `arg${i}`}
              text={text}
              endLength={15}
            />
          ))}
        </DetailCard>
      )}
    </>
  );
}

function References({ foreignApps, foreignAssets, foreignAccounts, boxes }: AppCallRouteParams) {
  const sections = Object.entries({
    Apps: foreignApps.join(', '),
    Assets: foreignAssets.join(', '),
    Accounts: foreignAccounts.map((address) => formatAddress(address)).join('\n'),
    Boxes: boxes.length > 0 ? `${boxes.length} box reference(s)` : '',
  }).filter(([, text]) => text);
  if (sections.length === 0) return null;
  return (
    <DetailCard capitals title="Foreign References">
      {sections.map(([label, text]) => (
        <DetailRow key={label} label={label} value={text} />
      ))}
    </DetailCard>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    method: { ...typography.bodySmall, fontFamily: monospace, color: colors.text },
  });
