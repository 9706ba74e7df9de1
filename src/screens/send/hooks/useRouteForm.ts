import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useCurrentNetwork } from '@/stores/networkStore';
import type { RouteParamList } from '@/navigation/routes';
import { applyRouteParams, applyNewRouteParams } from '@/screens/send/form/applyRouteParams';
import { emptyForm, type SendForm } from '@/screens/send/form/sendForm';

/**
 * The form's state, filled in from the route's parameters, also when they change while the screen is open. Before a
 * payment link replaces what the user has entered, a dialog asks.
 */
export function useRouteForm() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Send'>>();
  const network = useCurrentNetwork();
  const [form, setForm] = useState<SendForm>(() =>
    applyRouteParams(emptyForm(network), params ?? {}, network),
  );
  const [uneditedForm, setUneditedForm] = useState(form);
  const [handledParams, setHandledParams] = useState(params);

  const applyParams = () => {
    const next = applyNewRouteParams(form, params, network);
    setHandledParams(params);
    setForm(next);
    setUneditedForm(next);
  };
  const isNew = params !== handledParams;
  const isPaymentLink = !!params?.isFromLink && params.qrResult === undefined;
  const needsConfirmation = isNew && isPaymentLink && form !== uneditedForm;
  if (isNew && !needsConfirmation) applyParams();

  const replace = useEffectEvent(applyParams);
  const keep = useEffectEvent(() => setHandledParams(params));
  useEffect(() => {
    if (!needsConfirmation) return;
    showDialog(
      'Replace Your Payment?',
      'A link has brought another payment. What you have entered here would be lost.',
      [
        { text: 'Keep Mine', style: 'cancel', onPress: () => keep() },
        { text: 'Replace', style: 'destructive', onPress: () => replace() },
      ],
      { onDismiss: () => keep() },
    );
  }, [needsConfirmation]);
  return [form, setForm] as const;
}
