import type { Dispatch, SetStateAction } from 'react';
import type { AccountRecord } from '@/services/model/types';
import { isEmpty, type SendForm } from '@/screens/send/form/sendForm';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';

/**
 * The account that pays. Once something is entered in the form, it stays the same until another one is chosen there, as
 * a tap on a notification, for example, can change the active account.
 */
export function usePayer(
  form: SendForm,
  setForm: Dispatch<SetStateAction<SendForm>>,
): AccountRecord | null {
  const accounts = useAccounts();
  const activeId = useActiveAccount()?.id;
  const accountId = isEmpty(form) ? activeId : (form.accountId ?? activeId);
  if (form.accountId !== accountId) setForm((last) => ({ ...last, accountId }));
  return accounts.find(({ id }) => id === accountId) ?? null;
}
