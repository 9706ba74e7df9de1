interface NativeDialog {
  title: string;
  buttons: string[];
  press: (button: number) => void;
  /** Called when Android closes the dialog itself. */
  closed: () => void;
  isCovered: () => boolean;
}

const [clicked, dismissed] = ['buttonClicked', 'dismissed'];
const [buttonPositive, buttonNegative, buttonNeutral] = [-1, -2, -3];

/** Native code runs on another thread, so the app may be in the background by then. */
const onMainThread = (task: () => void) => setImmediate(task);
export const waitForMainThread = () => new Promise<void>((done) => onMainThread(done));

/** The system's dialogs, and the native modules that show them. */
export class NativeDialogs {
  isInForeground = true;
  private open: NativeDialog[] = [];

  /** `getWindows` lists the windows that the app has opened. On Android a later one covers the dialog. */
  constructor(private readonly getWindows: () => unknown[]) {}

  /** Android shows one dialog at a time. It closes it for the next one, and drops dialogs that open in the background. */
  readonly DialogManagerAndroid = {
    getConstants: () => ({
      buttonClicked: clicked,
      dismissed,
      buttonPositive,
      buttonNegative,
      buttonNeutral,
    }),
    showAlert: (
      config: Record<string, string>,
      _onError: unknown,
      onAction: (action: string, button?: number) => void,
    ) => {
      const keys = { buttonNeutral, buttonNegative, buttonPositive };
      const offered = Object.entries(keys).filter(([name]) => name in config);
      onMainThread(() => {
        if (!this.isInForeground) return;
        this.closeAll();
        const below = this.getWindows();
        const dialog = {
          title: config.title!,
          buttons: offered.map(([name]) => config[name]!),
          press: (button: number) => onAction(clicked!, offered[button]![1]),
          closed: () => onAction(dismissed!),
          isCovered: () => this.getWindows().some((window) => !below.includes(window)),
        };
        this.open = [dialog];
      });
    },
  };

  /** iOS shows each dialog above the others. */
  readonly AlertManager = {
    alertWithArgs: (
      args: { title: string; buttons: Record<string, string>[] },
      answer: (key: string) => void,
    ) =>
      onMainThread(() => {
        if (!this.isInForeground) return;
        const buttons = args.buttons.flatMap((button) => Object.values(button));
        const press = (button: number) => answer(Object.keys(args.buttons[button]!)[0]!);
        const { title } = args;
        this.open.push({ title, buttons, press, closed: () => {}, isCovered: () => false });
      }),
  };

  /** The visible dialogs, the topmost last. */
  get visible(): readonly NativeDialog[] {
    return this.open.filter(({ isCovered }) => !isCovered());
  }

  press(text: string): void {
    const dialog = this.visible.at(-1)!;
    this.open = this.open.filter((other) => other !== dialog);
    dialog.press(dialog.buttons.indexOf(text));
  }

  /** Android does this for the next dialog, or when it destroys the activity. */
  closeAll(): void {
    for (const { closed } of this.open.splice(0)) closed();
  }
}
