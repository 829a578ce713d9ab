import type { Release } from "../../events.ts";

/** How long after the user has asked for a dialog it may open, in milliseconds. What comes later, others may have opened. */
const longestWait = 3000;

/** In milliseconds. Who types takes less from key to key. */
const pause = 700;

/** Nothing while nobody watches the page. */
let lastAskedAt: number | undefined;
let hasToolActed = false;

/** Whoever presses keys or the mouse in the user's place marks the page with it meanwhile. */
const isOfUser = () => document.querySelector("[data-tool-pressing]") === null;

/** Whether a key is a part of some text, rather than asking for something. */
const isTyped = (event: KeyboardEvent) => {
  const [target] = event.composedPath();
  const { key, ctrlKey, metaKey, altKey } = event;

  if (!(target instanceof HTMLElement) || ctrlKey || metaKey || altKey) {
    return false;
  }

  if (target.matches("input")) {
    return !["Enter", "Escape"].includes(key);
  }

  const isInTerminal = target.closest(".xterm") !== null;
  const isText =
    target.matches("textarea") ||
    target.isContentEditable ||
    ("editContext" in target && target.editContext !== null);

  return isText && !/^(F\d+|ContextMenu)$/.test(key) && (key !== "Escape" || isInTerminal);
};

/** In milliseconds. Who presses again sooner has not seen yet what has come or gone. */
const longestHurry = 500;

/** Whether a key may answer a question, or give a command to what lies below it. */
const isAnswer = (event: KeyboardEvent) =>
  event.key === "Enter" || (event.key === " " && !isTyped(event));

let hasAnsweredLast = false;
/** When a dialog has last come or gone, and whether the user's press before may have been an answer. */
let changed: { readonly at: number; readonly byAnswer: boolean } | undefined;
let openDialogs = 0;

const noteChange = (byAnswer = hasAnsweredLast) => {
  changed = { at: performance.now(), byAnswer };
};

/**
 * Takes no second press for an answer, or for a command to a shell, whose first was meant for what was there a moment
 * ago, nor a key that is held since then. Who has pressed another key in between, as Escape, means what is there now.
 */
const leaveHurryOut = (event: KeyboardEvent | MouseEvent) => {
  const isKey = event instanceof KeyboardEvent;
  const isSecond = isKey ? changed?.byAnswer && isAnswer(event) : event.detail > 1;
  const isHeld = isKey && event.repeat;
  const isSoon = changed !== undefined && performance.now() - changed.at < longestHurry;

  if (isSecond && (isHeld || isSoon) && isOfUser()) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else if (isKey || event.detail > 0) {
    // He goes on in what is there now.
    changed = undefined;
  }
};

/** Follows what the user does in the page, to know what he has asked for, and has seen. */
export const watchWhoAsks = (): void => {
  const note = (event: Event) => {
    const isKey = event instanceof KeyboardEvent;
    const isTypedKey = isKey && isTyped(event);
    hasToolActed = !isOfUser();
    hasAnsweredLast = isKey && isAnswer(event);
    lastAskedAt = !hasToolActed && !isTypedKey ? performance.now() : Number.NEGATIVE_INFINITY;
  };

  const noteComing = () => {
    // He may have pressed in a window that has closed by it.
    if (openDialogs > 0) {
      noteChange(true);
    }
  };

  lastAskedAt = Number.NEGATIVE_INFINITY;
  addEventListener("focus", noteComing);
  addEventListener("keydown", leaveHurryOut, true);
  addEventListener("click", leaveHurryOut, true);
  addEventListener("keydown", note, true);
  addEventListener("pointerdown", note, true);
  addEventListener("pointerup", note, true);
};

/** Whether somebody has pressed a key or the mouse in the user's place, and he nothing since then. */
export const hasToolActedLast = (): boolean => hasToolActed;

const isAskedFor = () => lastAskedAt === undefined || performance.now() - lastAskedAt < longestWait;

/**
 * Takes no key for an answer in a dialog or menu that somebody else than the user has opened, maybe in the middle of his line.
 * First he goes there, by a click or the Tab key; Escape closes it. To be called as soon as it is there.
 */
export const leaveTypingOut = (dialog: HTMLElement): Release => {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  let lastKeyAt = performance.now();

  if (isAskedFor()) {
    return () => {};
  }

  dialog.addEventListener(
    "keydown",
    (event) => {
      if (!isOfUser()) {
        return;
      }

      const hasPaused = performance.now() - lastKeyAt > pause;
      lastKeyAt = performance.now();

      if (hasPaused && event.key === "Tab") {
        listening.abort();
      } else if (event.key !== "Escape") {
        event.preventDefault();
        event.stopImmediatePropagation();
      }
    },
    options,
  );
  dialog.addEventListener("pointerdown", () => isOfUser() && listening.abort(), options);

  return () => listening.abort();
};

/** The same for a dialog. To be released when that has closed: a second press is not meant for what lies below. */
export const guardDialog = (dialog: HTMLElement): Release => {
  const letTypingIn = leaveTypingOut(dialog);
  openDialogs += 1;
  noteChange();
  // Also where nobody watches the page.
  dialog.addEventListener("click", leaveHurryOut, true);

  return () => {
    letTypingIn();
    openDialogs -= 1;
    noteChange();
  };
};
