type Callback<Event> = (event: Event) => void;

/** A handler for an element, or the handling of an event at hand. Takes the events of React as well. */
type Trigger<Base> = {
  <Event extends Base>(callback: Callback<Event>): Callback<Event>;
  <Event extends Base>(event: Event, callback: Callback<Event>): void;
};

export const createTrigger = <Base>(handle: (event: Base, callback: Callback<Base>) => void) =>
  ((...given: [callback: Callback<Base>] | [event: Base, callback: Callback<Base>]) =>
    given.length === 1
      ? (event: Base) => handle(event, given[0])
      : handle(...given)) as Trigger<Base>;

export type Modifiers = Pick<
  KeyboardEvent | MouseEvent,
  "shiftKey" | "metaKey" | "altKey" | "ctrlKey"
>;

export const hasModifier = ({ shiftKey, metaKey, altKey, ctrlKey }: Modifiers) =>
  shiftKey || metaKey || altKey || ctrlKey;

type KeyPress = Modifiers &
  Pick<KeyboardEvent, "code" | "repeat" | "target" | "currentTarget" | "preventDefault">;

/**
 * Makes an element act on Enter and Space, as a button does:
 *
 *     <div tabIndex={0} onClick={open} onKeyDown={onTrigger(open)}>
 */
export const onTrigger = createTrigger<KeyPress>((event, callback) => {
  if (hasModifier(event) || event.repeat) {
    return;
  }

  // A blank that is typed into a field inside the element belongs to the field.
  if (event.code === "Enter" || (event.code === "Space" && event.target === event.currentTarget)) {
    event.preventDefault();
    callback(event);
  }
});

/** `<a onAuxClick={onMiddleClick(openInNewTab)}>` */
export const onMiddleClick = createTrigger<Modifiers & Pick<MouseEvent, "button">>(
  (event, callback) => {
    if (!hasModifier(event) && event.button === 1) {
      callback(event);
    }
  },
);
