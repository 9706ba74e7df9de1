/** Browsers scroll to a focused field by themselves. */
export { BottomSheetScrollView as SheetScrollView } from '@gorhom/bottom-sheet';
