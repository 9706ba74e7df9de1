import { useEffect, useState } from 'react';

import { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';

/** The same controller until the screen is unmounted. */
export function useTransactionAuthController(): TransactionAuthController {
  const [controller] = useState(() => new TransactionAuthController());
  useEffect(() => () => controller.cleanup(), [controller]);
  return controller;
}
