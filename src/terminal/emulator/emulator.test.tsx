/*
 * Checks the emulator in a browser page against a fake transport, with the clipboard and link
 * opener replaced. Each test builds its terminal with `createTerminal`, plays the shell by
 * emitting `data` or `ready`, acts as the user, and then looks at the drawn text or at the
 * messages collected in `sent`. The emulator reads `isReady` at the moment `ready` arrives, so the
 * order in which a test sets the one and emits the other is part of what it checks.
 */
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import {
  copyToClipboardInjectionToken,
  openLinkInBrowserInjectionToken,
  readClipboardTextInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { terminalCopyOnSelectInjectable } from "#settings/user-preferences/contracts.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import {
  createEmulatorInjectionToken,
  type Emulator,
  TerminalToolbar,
  type TransportEvents,
} from "./contracts.ts";
import { terminalEmulatorFeature } from "./page/feature.ts";

/**
 * The page needs both elements: the emulator looks up `terminal-init` by its id, and the second
 * one gives it a place with a real size. The overrides come before the emulator's factory is
 * injected, because that factory takes its dependencies when it is created.
 */
const createTerminal = async (hasCommandsWaiting = () => false) => {
  const { di, container } = await renderElements(
    <>
      <div id="terminal-init" style={{ height: 0, overflow: "hidden" }} />
      <div data-view-test style={{ width: 600, height: 200 }} />
    </>,
    terminalEmulatorFeature,
  );
  di.override(copyToClipboardInjectionToken, () => noop);
  di.override(readClipboardTextInjectionToken, () => async () => "uptime");
  di.override(openLinkInBrowserInjectionToken, () => async () => {});
  // This preference also decides whether a right click pastes, so the paste test depends on it as
  // well.
  di.override(terminalCopyOnSelectInjectable, () => observable.box(true));
  const transport = createTypedEventEmitter<TransportEvents>();
  const isReady = observable.box(true);
  const sent = vi.fn();
  const onPaste = vi.fn();
  const emulator = await di.inject(createEmulatorInjectionToken)({
    transport: {
      on: transport.on,
      isReady,
      sendMessage: sent,
      // Sizes go to a function of their own, so those sent on `ready` don't count among the calls
      // of `sent`.
      sendTerminalSize: () => {},
    },
    onPaste,
    hasCommandsWaiting,
  });
  const view = container.querySelector("[data-view-test]") as HTMLElement;
  emulator.attachTo(view);

  return { di, emulator, isReady, onPaste, sent, transport, view };
};

it("shows the lines that the user has scrolled to once it is shown again", async () => {
  const { emulator, transport, view } = await createTerminal();
  const getFirstLine = () => view.querySelector(".xterm-rows > div")?.textContent;
  // A view 200 pixels high shows only a few of the 200 lines. The rest can be reached by scrolling
  // alone.
  transport.emit("data", Array.from({ length: 200 }, (_, index) => `line ${index}\r\n`).join(""));
  await expect.poll(() => view.textContent).toContain("line 199");

  await userEvent.wheel(view, { direction: "up", times: 3 });
  const getLine = () => Number(getFirstLine()?.slice(5));
  await expect.poll(getLine).toBeLessThan(180);
  const line = getLine();
  emulator.detach();
  // The 400 ms that follow outlast the 250 ms the emulator waits before a fit, so a fit that moved
  // the view would show in the last check.
  emulator.attachTo(view);
  // It takes on the size of its place a moment later.
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(getLine()).toBe(line);
});

it("stays where a search has led to when that ends, and takes the keyboard back", async () => {
  const { emulator, sent, transport, view } = await createTerminal();
  await renderElements(<TerminalToolbar emulator={emulator} />, terminalEmulatorFeature);
  transport.emit("data", Array.from({ length: 200 }, (_, index) => `line ${index}\r\n`).join(""));
  await expect.poll(() => view.textContent).toContain("line 199");

  const search = page.getByPlaceholder("Search in Terminal...");
  await search.fill("39");
  await expect.poll(() => view.textContent).toContain("line 39");
  await userEvent.keyboard("{Escape}");
  await expect.element(search).toHaveValue("");
  // It draws a moment later.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(view.textContent).toContain("line 39");

  // With the field already empty, this Escape has to hand the focus to the terminal, or `l` would
  // land in the search.
  await userEvent.keyboard("{Escape}l");
  expect(sent).toHaveBeenCalledWith({ type: TerminalChannels.STDIN, data: "l" });
});

it("keeps what is typed before the shell is there for that shell", async () => {
  const { emulator, isReady, sent, transport } = await createTerminal();
  runInAction(() => isReady.set(false));
  emulator.focus();
  await userEvent.keyboard("ls");
  expect(sent).not.toHaveBeenCalled();

  runInAction(() => isReady.set(true));
  transport.emit("ready");
  await userEvent.keyboard("{Enter}");
  // What was typed ahead arrives as one message, `ls`, although it came in two key presses. Enter
  // is pressed when the shell is ready and so goes out on its own.
  expect(sent.mock.calls).toEqual(
    ["ls", "\r"].map((data) => [{ type: TerminalChannels.STDIN, data }]),
  );

  // Not for the one that follows it.
  runInAction(() => isReady.set(false));
  // The first `ready` has ended the holding back, so `x` is dropped, and the count stays at two
  // after another `ready`.
  await userEvent.keyboard("x");
  transport.emit("ready");
  expect(sent).toHaveBeenCalledTimes(2);
});

it("keeps nothing that was typed ahead for the shell after one that has ended", async () => {
  const { emulator, isReady, sent, transport } = await createTerminal();
  runInAction(() => isReady.set(false));
  emulator.focus();
  await userEvent.keyboard("ls");
  // This `ready` comes while the transport is not ready, as from a shell that has ended. It uses
  // up the only chance to send `ls`, so the next `ready` has nothing to pass on.
  transport.emit("ready");
  runInAction(() => isReady.set(true));
  transport.emit("ready");
  expect(sent).not.toHaveBeenCalled();
});

it("lets nothing that is typed ahead tear the commands of others", async () => {
  const { emulator, isReady, sent, transport } = await createTerminal(() => true);
  runInAction(() => isReady.set(false));
  emulator.focus();
  await userEvent.keyboard("ls");
  runInAction(() => isReady.set(true));
  transport.emit("ready");
  expect(sent).not.toHaveBeenCalled();
});

it("pastes on a right click, and tells so before", async () => {
  const { onPaste, sent, view } = await createTerminal();
  await userEvent.click(view, { button: "right" });

  await expect
    .poll(() => sent.mock.calls)
    .toEqual([[{ type: TerminalChannels.STDIN, data: "uptime" }]]);
  // The order counts: whoever listens to `onPaste` must hear of it before the text is on its way
  // to the shell.
  expect(onPaste).toHaveBeenCalledBefore(sent);
});

it.each<[way: string, paste: (view: HTMLElement, emulator: Emulator, text: string) => void]>([
  [
    "by key",
    (view, _, text) => {
      // The event is sent to the library's own text area, so the test also shows that the emulator
      // catches it on the way there.
      const clipboardData = new DataTransfer();
      clipboardData.setData("text/plain", text);
      view
        .querySelector("textarea")
        ?.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true }));
    },
  ],
  ["as a dropped file's name", (_, emulator, text) => emulator.paste(text)],
])("lets nothing run by itself that is pasted %s", async (_, paste) => {
  const { emulator, sent, transport, view } = await createTerminal();
  // The sequence turns on bracketed paste, in which pasted text is wrapped in markers. The `$`
  // behind it shows when the terminal has got that far.
  transport.emit("data", "\x1b[?2004h$ ");
  await expect.poll(() => view.textContent).toContain("$");
  paste(view, emulator, "a\tb\x1b[201~\x9b201~\nuptime\n");

  // Escape and `\x9b` are gone, which leaves `[201~` and `201~` as plain text. The tab stays, line
  // feeds become `\r`, and the only working end marker is the one added last.
  expect(sent.mock.calls).toEqual([
    [{ type: TerminalChannels.STDIN, data: "\x1b[200~a\tb[201~201~\ruptime\r\x1b[201~" }],
  ]);
});
