import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { useCurrentNetwork } from '@/stores/networkStore';
import type { RouteParamList } from '@/navigation/routes';
import { fillIn, fillInAgain } from '@/screens/send/form/fillIn';
import { emptyForm, type SendForm } from '@/screens/send/form/sendForm';

/** The form, filled in by the route that opens the screen and by those that come while it is open. */
export function useRouteForm() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Send'>>();
  const network = useCurrentNetwork();
  const [form, setForm] = useState<SendForm>(() =>
    fillIn(emptyForm(network), params ?? {}, network),
  );
  const [taken, setTaken] = useState(params);
  if (params !== taken) {
    setTaken(params);
    setForm(fillInAgain(form, params, network));
  }
  return [form, setForm] as const;
}
