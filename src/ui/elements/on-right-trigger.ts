import { make } from "#core/container/injectable.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";

type KeyPress = Pick<
  KeyboardEvent,
  "code" | "shiftKey" | "metaKey" | "altKey" | "ctrlKey" | "preventDefault"
>;

/** Acts on the keys that stand for a right click: Command and Enter on a Mac, else Control and Enter. */
export const onRightTriggerInjectable = make("on-right-trigger", (di) => {
  const isMac = di.inject(isMacInjectable);

  return <Event extends KeyPress>(event: Event, callback: (event: Event) => void): void => {
    const { code, shiftKey, metaKey, altKey, ctrlKey } = event;
    const [isHeld, isOtherHeld] = isMac ? [metaKey, ctrlKey] : [ctrlKey, metaKey];

    if (code === "Enter" && isHeld && !isOtherHeld && !shiftKey && !altKey) {
      event.preventDefault();
      callback(event);
    }
  };
});
