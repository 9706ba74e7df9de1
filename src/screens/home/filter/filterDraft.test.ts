/*
 * Tests the conversion between settings and draft in both directions and as a round trip.
 */
import { DEFAULT_ASSET_FILTER_SETTINGS } from '@/stores/wallet/assetList/assetFilterStorage';
import { draftOf, settingsOf } from './filterDraft';

test.each([
  ['', null],
  ['   ', null],
  ['abc', null],
  ['0.01 tokens', 0.01],
  ['0,5', 0.5], // the number pad has a comma in many languages
  ['1e3', 1000],
  ['-2', -2],
])('"%s" is a threshold of %s', (balanceThreshold, expected) => {
  // Puts the typed text into an otherwise default draft, as an edit in the sheet does. The value
  // threshold isn't repeated, because it goes through the same parser.
  const draft = { ...draftOf(DEFAULT_ASSET_FILTER_SETTINGS), balanceThreshold };
  expect(settingsOf(draft).balanceThreshold).toBe(expected);
});

test('a threshold of zero, which a backup contains if there is none, leaves the field empty', () => {
  const restored = { ...DEFAULT_ASSET_FILTER_SETTINGS, balanceThreshold: 0, valueThreshold: 0 };
  expect(draftOf(restored)).toMatchObject({ balanceThreshold: '', valueThreshold: '' });
});

test('unedited settings stay as they are', () => {
  // Both thresholds have to differ from zero here. Zero would become an empty text and come back
  // as null.
  const settings = { ...DEFAULT_ASSET_FILTER_SETTINGS, balanceThreshold: 0.01, valueThreshold: 5 };
  expect(settingsOf(draftOf(settings))).toEqual(settings);
});
