/*
 * Shows the active account's own profile, or a notice when no account is selected. The name
 * information comes from two sources: what the account store already holds and, when that is
 * missing, a lookup by address. The lookup never rejects. Its result tells a found name, no name
 * and a failure apart, and the identity card chooses its content from that. A failure also starts
 * regular retries, while a pull on the page refreshes both sources.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import * as Linking from 'expo-linking';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { CopyBox } from '@/components/ui/content/CopyBox';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { publicPages } from '@/platform/environment';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';
import { useActiveAccount, useAccountIlumoName } from '@/stores/walletStore';
import { IlumoProfileCard } from '@/components/names/IlumoProfileCard';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { share } from '@/platform/sharing/share';
import { ProfilePage, Remark } from './ProfilePage';
import { QuickActions, useExplorerAction } from './QuickActions';

export function MyProfileScreen() {
  const { goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const account = useActiveAccount();
  return (
    <Screen>
      <UniversalHeader
        title="My Profile"
        showBackButton
        onBackPress={goBack}
        showAccountSelector={false}
      />
      {account ? (
        <Profile id={account.id} address={account.address} label={account.label} />
      ) : (
        <PageNotice
          icon="wallet-outline"
          title="No active account"
          text="Add or select an account to view your profile."
        />
      )}
    </Screen>
  );
}

/**
 * Needs an existing account, so the screen renders it only once one is active. The id selects the
 * held name, while the address drives the lookup, copying, sharing and the explorer link.
 */
function Profile({ id, address, label }: { id: string; address: string; label?: string }) {
  // A held name turns the lookup off, because undefined is then passed in place of the address. If
  // the held name goes away, the address is passed again.
  const { nameInfo: heldName, reload } = useAccountIlumoName(id);
  // Without a loaded name, look it up: an earlier request may have failed, or the active network may have no names
  const search = useDebouncedQuery(heldName ? undefined : address, () => findOwnName(address));
  // Three states must stay apart here: no data means the lookup is still pending, a null name
  // means the address has none, and an undefined name means the request failed. For example, {}
  // gives true and { name: null } gives false, so an account without a name is not retried.
  const hasFailed = search.data !== undefined && search.data.name === undefined;
  // Passing undefined while nothing has failed leaves no function to repeat. Once an answer
  // arrives, even a null one, hasFailed turns false and the function is withdrawn.
  useRegularRetry(hasFailed ? search.refetchQuietly : undefined);
  // The held name wins over the lookup's answer. Both null and undefined fall through the ??
  // operator, so below this line a missing name and a failed lookup look the same and only
  // hasFailed separates them.
  const nameInfo = heldName ?? search.data?.name;
  const name = nameInfo?.name;
  const site = publicPages.nameRegistration;

  // The first line of the shared text names the owner and the second is the full address. With the
  // name bob.zun it reads "bob.zun on Zun". Without a name the account label is used, and because
  // of || an empty label also falls back to "My Zun address".
  function shareProfile() {
    const who = name ? `${name} on Zun` : label || 'My Zun address';
    share('Share Profile', `${who}\n${address}`).catch((error) =>
      console.error('Failed to share profile:', error),
    );
  }
  // A rejected opening is logged here, since the button's press handler does not wait for the
  // promise.
  const register = () =>
    Linking.openURL(site).catch((error) => console.error('Failed to open the site:', error));

  // The identity card tests its cases in order: a known name, no answer yet, a failed lookup, and
  // last an address without a name. The failure must be tested before the last case, or a lost
  // connection would be shown as "not linked" with an offer to register.
  return (
    <ProfilePage
      onRefresh={async () => {
        // This is started but not awaited, so the refresh ends with reload below and the lookup's
        // outcome appears in the card by itself.
        search.refetch();
        await reload();
      }}
    >
      <IlumoProfileCard
        title="My Profile"
        address={address}
        name={label || address}
        ilumoProfile={nameInfo}
      />
      <QuickActions
        actions={[
          useExplorerAction(address),
          { label: 'Copy', icon: 'copy-outline', onPress: () => copyAddressToClipboard(address) },
          { label: 'Share', icon: 'share-outline', onPress: shareProfile },
        ]}
      />
      <DetailCard title="Ilumo Identity">
        {name ? (
          <>
            <DetailRow label="Ilumo Name" value={name} variant="strong" />
            <Remark>Your Ilumo profile is how friends find you on Zun.</Remark>
          </>
        ) : !search.data ? (
          <Remark>Looking for your Ilumo name...</Remark>
        ) : hasFailed ? (
          <RetryNotice
            text="Your Ilumo name could not be looked up. Check your connection."
            onRetry={search.refetch}
          />
        ) : (
          <>
            <Remark>You have not linked an Ilumo name to this account yet.</Remark>
            <GlassButton
              variant="secondary"
              fullWidth
              label={`Register at ${new URL(site).hostname}`}
              onPress={register}
            />
          </>
        )}
      </DetailCard>
      <GlassCard>
        <CopyBox label="Wallet Address" address={address} />
      </GlassCard>
    </ProfilePage>
  );
}

/** `name` is null if the address has none, and undefined if the lookup has failed. */
const findOwnName = (address: string): Promise<{ name?: NameInfo | null }> =>
  IlumoService.getInstance()
    .findName(address)
    .then(
      (name) => ({ name }),
      () => ({}),
    );
