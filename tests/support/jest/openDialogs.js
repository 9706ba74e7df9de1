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

/** Opens all dialogs at once, as tests read the last one without closing the others. */
exports.showSystemDialogs = () => void dialogQueue.subscribe(showAll);
