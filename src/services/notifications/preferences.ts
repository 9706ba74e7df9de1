/** Stored at the back end, which applies them when it sends notifications. */
export interface NotificationPreferences {
  messages: boolean;
  zunPayments: boolean;
  arc200Transfers: boolean;
  arc72Transfers: boolean;
  outgoingConfirmations: boolean;
  priceAlerts: boolean;
  /** Base units. A number, because the Supabase client can't send a `bigint`. */
  minZunAmount: number;
  minArc200Amount: number;
  /** Percent */
  priceAlertThreshold: number;
}

export const DEFAULT_NOTIFICATION_PREFERENCES: NotificationPreferences = {
  messages: true,
  zunPayments: true,
  arc200Transfers: true,
  arc72Transfers: true,
  outgoingConfirmations: false,
  priceAlerts: false,
  minZunAmount: 0,
  minArc200Amount: 0,
  priceAlertThreshold: 5,
};

const COLUMNS: Record<keyof NotificationPreferences, string> = {
  messages: 'notify_messages',
  zunPayments: 'notify_zun_payments',
  arc200Transfers: 'notify_arc200_transfers',
  arc72Transfers: 'notify_arc72_transfers',
  outgoingConfirmations: 'notify_outgoing_confirmations',
  priceAlerts: 'notify_price_alerts',
  minZunAmount: 'min_zun_amount',
  minArc200Amount: 'min_arc200_amount',
  priceAlertThreshold: 'price_alert_threshold_percent',
};

const FIELDS = Object.keys(COLUMNS) as (keyof NotificationPreferences)[];

/** Leaves out the columns of undefined fields. */
export const toColumns = (preferences: Partial<NotificationPreferences>) =>
  Object.fromEntries(
    FIELDS.filter((field) => preferences[field] !== undefined).map((field) => [
      COLUMNS[field],
      preferences[field],
    ]),
  );

/** Invalid values are replaced by the defaults. */
export const fromColumns = (row: Record<string, unknown>): NotificationPreferences => ({
  ...DEFAULT_NOTIFICATION_PREFERENCES,
  ...Object.fromEntries(
    FIELDS.map((field): [string, unknown] => [field, row[COLUMNS[field]]]).filter(
      ([field, value]) => typeof value === typeof DEFAULT_NOTIFICATION_PREFERENCES[field as never],
    ),
  ),
});
