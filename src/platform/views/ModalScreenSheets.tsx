/** Phones show some screens as a modal above everything else. The sheets of such a screen must be rendered inside it. */
export { BottomSheetModalProvider as ModalScreenSheets } from '@gorhom/bottom-sheet';
