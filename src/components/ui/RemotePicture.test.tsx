import { fireEvent, render, screen } from '@testing-library/react-native';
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
