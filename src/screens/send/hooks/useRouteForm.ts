import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useCurrentNetwork } from '@/stores/networkStore';
import type { RouteParamList } from '@/navigation/routes';
import { applyRouteParams, fillInAgain } from '@/screens/send/form/applyRouteParams';
import { emptyForm, type SendForm } from '@/screens/send/form/sendForm';

/** The form, filled in by the route that opens the screen and by those that come while it is open. */
export function useRouteForm() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Send'>>();
  const network = useCurrentNetwork();
  const [form, setForm] = useState<SendForm>(() =>
    applyRouteParams(emptyForm(network), params ?? {}, network),
  );
  const [filledIn, setFilledIn] = useState(form);
  const [taken, setTaken] = useState(params);

  const take = () => {
    const next = fillInAgain(form, params, network);
    setTaken(params);
    setForm(next);
    setFilledIn(next);
  };
  const isNew = params !== taken;
  const wouldReplace = !!params?.isFromLink && params.qrResult === undefined;
  const needsConsent = isNew && wouldReplace && form !== filledIn;
  if (isNew && !needsConsent) take();

  const replace = useEffectEvent(take);
  const keep = useEffectEvent(() => setTaken(params));
  useEffect(() => {
    if (!needsConsent) return;
    showDialog(
      'Replace Your Payment?',
      'A link has brought another payment. What you have entered here would be lost.',
      [
        { text: 'Keep Mine', style: 'cancel', onPress: () => keep() },
        { text: 'Replace', style: 'destructive', onPress: () => replace() },
      ],
      { onDismiss: () => keep() },
    );
  }, [needsConsent]);
  return [form, setForm] as const;
}
