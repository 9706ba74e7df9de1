import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { reportRequest } from '@/platform/http/reconnections';
import { MAX_PICTURE_BYTES } from '@/platform/pictures/maxPictureBytes';
import { RemotePicture } from './RemotePicture';

const picture = () => screen.queryByTestId('picture');
const progress = (loaded: number, total: number) =>
  fireEvent(picture()!, 'progress', { nativeEvent: { loaded, total } });

test.each([
  ['reports its size', 1, MAX_PICTURE_BYTES + 1],
  ['does not report its size', MAX_PICTURE_BYTES + 1, 0],
])(
  'cancels the download of a picture that is too large, also if its server %s',
  async (...[, loaded, total]) => {
    const onError = jest.fn();
    const url = `https://pictures.test/${total}`;
    const view = <RemotePicture testID="picture" source={url} onError={onError} />;
    const { unmount } = await render(view);
    await progress(MAX_PICTURE_BYTES, total && MAX_PICTURE_BYTES);
    expect(picture()).not.toBeNull();
    await progress(loaded, total);
    expect(picture()).toBeNull();
    expect(onError).toHaveBeenCalledTimes(1);

    await unmount();
    await render(view);
    expect(picture()).toBeNull();
    expect(onError).toHaveBeenCalledTimes(2);

    await screen.rerender(
      <RemotePicture testID="picture" source="https://pictures.test/small" onError={onError} />,
    );
    expect(picture()).not.toBeNull();
  },
);

test('a picture that could not be loaded is requested again once the network is back, and only then', async () => {
  await render(<RemotePicture testID="picture" source="https://pictures.test/logo" />);
  const fail = () => fireEvent(picture()!, 'error', { nativeEvent: { error: 'offline' } });
  await fail();
  expect(picture()).toBeNull();
  await act(async () => [false, false, true].forEach(reportRequest));
  expect(picture()).not.toBeNull();

  await fail();
  // One service is down, and the others respond
  await act(async () => [false, true, false, true].forEach(reportRequest));
  expect(picture()).toBeNull();
});
