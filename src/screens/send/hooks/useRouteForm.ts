import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useCurrentNetwork } from '@/stores/networkStore';
import type { RouteParamList } from '@/navigation/routes';
import { applyRouteParams, replacesEntered } from '@/screens/send/form/applyRouteParams';
import {
  emptyForm,
  keepAmount,
  type SendForm,
  withoutRecipient,
} from '@/screens/send/form/sendForm';

/**
 * The form's state, filled in from the route's parameters, also when they change while the screen is open. A dialog asks
 * before a link or a code replaces what the user has entered.
 */
export function useRouteForm() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Send'>>();
  const network = useCurrentNetwork();
  const [form, setForm] = useState<SendForm>(() =>
    applyRouteParams(emptyForm(network), params, network),
  );
  const [handledParams, setHandledParams] = useState(params);
  const source = params?.source;

  const accept = (next: SendForm) => {
    setHandledParams(params);
    setForm(next);
  };
  const next = params === handledParams ? form : applyRouteParams(form, params, network);
  const needsConfirmation = next !== form && replacesEntered(form, next, source !== 'scan');
  if (params !== handledParams && !needsConfirmation) accept(next);

  const keep = useEffectEvent(() => {
    if (source !== 'scan') return accept(form);
    const { recipient, label, networkId } = params!;
    const code = { source, recipient, label, networkId };
    accept(applyRouteParams(keepAmount(withoutRecipient(form)), code, network));
  });
  const replace = useEffectEvent(() => accept(next));
  const ask = useEffectEvent(() =>
    showDialog(
      'Replace Your Payment?',
      source === 'scan'
        ? 'This code asks for another payment than the one entered here. If you keep yours, only the recipient is filled in.'
        : 'A link has brought another payment. Where it differs from what you have entered here, it would replace that.',
      [
        { text: 'Keep Mine', style: 'cancel', onPress: () => keep() },
        { text: 'Replace', style: 'destructive', onPress: () => replace() },
      ],
      { onDismiss: () => keep() },
    ),
  );
  useEffect(() => {
    if (needsConfirmation) ask();
  }, [needsConfirmation]);
  return [form, setForm] as const;
}
