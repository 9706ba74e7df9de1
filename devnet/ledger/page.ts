/** Shows the Ledger in a browser window beside the app. */
export const ledgerPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Devnet Ledger</title>
<style>
  :root { color-scheme: light dark; font: 15px system-ui, sans-serif }
  body { margin: 0 auto; padding: 24px 16px; max-width: 420px }
  #device { display: flex; align-items: center; gap: 10px; padding: 26px 14px; border-radius: 18px; background: #2b2b30 }
  #device.off { opacity: .5 }
  #display { flex: 1; min-width: 0; height: 96px; padding: 8px 12px; border-radius: 6px; background: #000; color: #fff;
    display: flex; flex-direction: column; justify-content: center; text-align: center; font: 14px ui-monospace, monospace }
  #display.action b { outline: 1px solid #fff; outline-offset: 4px }
  #display b { align-self: center }
  #display span { overflow-wrap: anywhere; margin-top: 6px; font-size: 12px }
  #device button { width: 34px; height: 34px; border-radius: 50%; border: 0; background: #5a5a63; color: #fff; font-size: 16px }
  p { color: GrayText }
  fieldset { border: 0; padding: 0; margin: 18px 0; display: flex; flex-wrap: wrap; gap: 8px }
  legend { margin-bottom: 8px }
  button { cursor: pointer }
  fieldset button { padding: 8px 12px }
  fieldset button[aria-pressed=true] { font-weight: 700; border-color: currentcolor }
</style>
<div id="device">
  <button data-press="left" aria-label="Left button">‹</button>
  <div id="display" role="status"><b></b><span></span></div>
  <button data-press="right" aria-label="Right button">›</button>
</div>
<fieldset><button data-press="both">Both buttons</button></fieldset>
<p>Left and right change the page. Both together press the framed button.</p>
<fieldset><legend>App</legend>
  <button data-control='{"app":"Algorand"}'>Algorand</button>
  <button data-control='{"app":"Bitcoin"}'>Bitcoin</button>
  <button data-control='{"app":"BOLOS"}'>Dashboard</button>
</fieldset>
<fieldset><legend>Faults</legend>
  <button data-control='{"isLocked":true}'>Locked</button>
  <button data-control='{"isOn":false}'>Unplugged</button>
  <button data-control='{"isResponsive":false}'>No response</button>
  <button data-control='{"disconnect":true}'>Disconnect</button>
</fieldset>
<script>
  const show = (state) => {
    document.querySelector('#device').className = state.isOn ? '' : 'off';
    document.querySelector('#display').className = state.isAction ? 'action' : '';
    document.querySelector('#display b').textContent = state.isOn ? state.title : '';
    document.querySelector('#display span').textContent = (state.isOn && state.text) || '';
    for (const button of document.querySelectorAll('[data-control]')) {
      const [[name, value]] = Object.entries(JSON.parse(button.dataset.control));
      button.setAttribute('aria-pressed', state[name] === value);
    }
  };
  const post = async (path, body) => {
    const response = await fetch(path, { method: 'POST', body: JSON.stringify(body) });
    if (response.ok) show(await response.json());
  };
  document.addEventListener('click', ({ target }) => {
    const { press, control } = target.dataset;
    if (press) post('/ledger/press', { button: press });
    if (!control) return;
    const [[name, value]] = Object.entries(JSON.parse(control));
    const isOn = target.getAttribute('aria-pressed') === 'true';
    post('/control/ledger', { [name]: isOn && typeof value === 'boolean' ? !value : value });
  });
  const refresh = async () => show(await (await fetch('/ledger/state')).json());
  refresh();
  setInterval(() => refresh().catch(() => undefined), 400);
</script>
</html>
`;
