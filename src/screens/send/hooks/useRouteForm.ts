import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useCurrentNetwork } from '@/stores/networkStore';
import type { RouteParamList } from '@/navigation/routes';
import { applyRouteParams, applyNewRouteParams } from '@/screens/send/form/applyRouteParams';
import {
  changesAsset,
  emptyForm,
  replacesEntered,
  type SendForm,
} from '@/screens/send/form/sendForm';

/**
 * The form's state, filled in from the route's parameters, also when they change while the screen is open. A dialog asks
 * before a link or a code replaces what the user has entered.
 */
export function useRouteForm() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Send'>>();
  const network = useCurrentNetwork();
  const [form, setForm] = useState<SendForm>(() =>
    applyRouteParams(emptyForm(network), params ?? {}, network),
  );
  /** The form as it was opened or filled in by a link, and what the next link is applied to if it wasn't edited since. */
  const [filled, setFilled] = useState({
    form,
    before: params?.isFromLink ? emptyForm(network) : form,
  });
  const [handledParams, setHandledParams] = useState(params);

  const { isFromLink = false, isScannedInForm = false, qrResult } = params ?? {};
  const isScan = isScannedInForm || qrResult !== undefined;
  const isEdited = form !== filled.form;
  const base = isFromLink && !isScan && !isEdited ? filled.before : form;

  const accept = (next: SendForm) => {
    setHandledParams(params);
    setForm(next);
    // A scanned recipient is the user's own entry
    if (!isScan) setFilled({ form: next, before: isFromLink ? base : next });
  };

  let needsConfirmation = false;
  if (params !== handledParams) {
    const next = applyNewRouteParams(base, params, network);
    needsConfirmation =
      isFromLink &&
      (changesAsset(base, next) || (isEdited && replacesEntered(base, next, !isScan)));
    if (!needsConfirmation) accept(next);
  }

  const replace = useEffectEvent(() => accept(applyNewRouteParams(base, params, network)));
  const keep = useEffectEvent(() => {
    if (!isScannedInForm) return setHandledParams(params);
    const { recipient, label, networkId } = params!;
    accept(applyNewRouteParams(form, { recipient, label, networkId, isScannedInForm }, network));
  });
  const ask = useEffectEvent(() =>
    showDialog(
      'Replace Your Payment?',
      isScannedInForm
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
