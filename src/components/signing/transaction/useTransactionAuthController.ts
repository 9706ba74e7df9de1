import { useEffect, useState } from 'react';

import { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';

/** One controller for the life of the screen. */
export function useTransactionAuthController(): TransactionAuthController {
  const [controller] = useState(() => new TransactionAuthController());
  useEffect(() => () => controller.cleanup(), [controller]);
  return controller;
}
