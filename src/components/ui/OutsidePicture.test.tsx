import { fireEvent, render, screen } from '@testing-library/react-native';
import { MAX_PICTURE_BYTES as MOST_BYTES } from '@/platform/pictures/maxPictureBytes';
import { OutsidePicture } from './OutsidePicture';

const picture = () => screen.queryByTestId('picture');
const progress = (loaded: number, total: number) =>
  fireEvent(picture()!, 'progress', { nativeEvent: { loaded, total } });

test.each([
  ['says so', 1, MOST_BYTES + 1],
  ['does not say how large it is', MOST_BYTES + 1, 0],
])(
  'the download of a picture that is too large ends, also when its server %s',
  async (...[, loaded, total]) => {
    const onError = jest.fn();
    const url = `https://pictures.test/${total}`;
    const view = <OutsidePicture testID="picture" source={url} onError={onError} />;
    const { unmount } = await render(view);
    await progress(MOST_BYTES, total && MOST_BYTES);
    expect(picture()).not.toBeNull();
    await progress(loaded, total);
    expect(picture()).toBeNull();
    expect(onError).toHaveBeenCalledTimes(1);

    await unmount();
    await render(view);
    expect(picture()).toBeNull();
    expect(onError).toHaveBeenCalledTimes(2);

    await screen.rerender(
      <OutsidePicture testID="picture" source="https://pictures.test/small" onError={onError} />,
    );
    expect(picture()).not.toBeNull();
  },
);
