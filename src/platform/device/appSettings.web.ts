/**
 * Being undefined makes `offerAppSettings` show only its OK button.
 */
export const openAppSettings: (() => Promise<void>) | undefined = undefined;
