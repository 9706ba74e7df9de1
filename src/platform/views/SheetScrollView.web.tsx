/** Browsers move a focused field into view by themselves. */
export { BottomSheetScrollView as SheetScrollView } from '@gorhom/bottom-sheet';
