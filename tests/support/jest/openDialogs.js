const { Alert } = require('react-native');
const { dialogQueue } = require('../../../src/platform/dialogs/dialogQueue');

const shown = new Set();

function show(dialog) {
  shown.add(dialog);
  const buttons = dialog.buttons.map(({ onPress, ...button }) => ({
    ...button,
    onPress(value) {
      shown.delete(dialog);
      dialogQueue.answer(dialog, () => onPress?.(value));
    },
  }));
  Alert.alert(dialog.title, dialog.message, buttons, dialog.options);
}

function showAll() {
  for (const dialog of dialogQueue.visible()) if (!shown.has(dialog)) show(dialog);
}

/** Shows all at once: nobody presses them away, a test reads the last one and calls its buttons. */
exports.showSystemDialogs = () => void dialogQueue.subscribe(showAll);
