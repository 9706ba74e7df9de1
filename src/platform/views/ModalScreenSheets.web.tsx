/**
 * In a browser, sheets are above all screens anyway. A second provider would also break them: all providers share one
 * object with the size of the window, which gets a height of 0 when the screen is hidden.
 */
export { Fragment as ModalScreenSheets } from 'react';
