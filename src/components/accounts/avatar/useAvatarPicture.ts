/*
 * Finds an avatar's picture, first in the wallet and then through a shared lookup. The effect
 * starts a lookup only while both sources are empty, and its result arrives through the
 * subscription to `onAvatarFound`, not as a return value.
 */
import { useCallback, useEffect, useSyncExternalStore } from 'react';

import { useReconnections } from '@/platform/http/reconnections';
import type { AccountRecord } from '@/services/model/types';
import { getAvatarLocation, lookUpAvatar, onAvatarFound } from '@/services/avatars/avatarLookup';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { accountStateOf } from '@/stores/wallet/accountState';
import type { WalletStore } from '@/stores/wallet/types';
import { useWalletStore } from '@/stores/walletStore';

/** Larger avatars request the picture in full size. */
const MAX_THUMBNAIL_SIZE = 64;

interface AvatarOptions {
  /** Without it, nothing is looked up. */
  address?: string;
  size: number;
  account?: AccountRecord;
}

/** The URL of the address's picture, if there is one. */
export function useAvatarPicture({ address, size, account }: AvatarOptions) {
  const known = useWalletStore((wallet) => account?.avatarUrl ?? pictureInWallet(wallet, address));
  // Must stay the same function between renders, or `useSyncExternalStore` would subscribe again
  // on each one.
  const subscribe = useCallback(
    (listener: () => void) => (address ? onAvatarFound(address, listener) : () => {}),
    [address],
  );
  const found = useSyncExternalStore(subscribe, () =>
    address ? getAvatarLocation(address) : null,
  );

  const isUnknown = !known && !found;
  const reconnections = useReconnections();
  // `reconnections` isn't used inside, but as a dependency it repeats a fruitless lookup once the
  // network is back.
  useEffect(() => {
    if (address && isUnknown) lookUpAvatar(address, size > MAX_THUMBNAIL_SIZE);
  }, [address, size, isUnknown, reconnections]);

  // Without an address, a picture known from the wallet isn't returned either.
  return address && (normalizeAssetImageUrl(known) ?? found);
}

function pictureInWallet(wallet: WalletStore, address?: string): string | undefined {
  const account = wallet.wallet?.accounts.find((other) => other.address === address);
  return account && (account.avatarUrl ?? accountStateOf(wallet, account.id).ilumoName?.avatar);
}
