/*
 * Tests which keys, context menus and drops the page keeps from the browser, and which it leaves
 * to it. Real or synthetic events go to a page that is connected to a main side in the same test;
 * each case then compares what main ran or the page showed with the event's `defaultPrevented`.
 * Main hears of a key or a wanted menu through messages, so those cases wait a little before they
 * look.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { connectPage } from "../dialogs/connected-page.fixture.tsx";
import { createApplicationMenu } from "../main/menus/application-menu.ts";
import { serveTextMenu } from "../main/menus/text-menu.ts";

describe("what the browser does by itself", () => {
  let main: ReturnType<typeof connectPage>;
  const page = document.body.appendChild(document.createElement("main"));

  // New content for each test also drops the listeners that a test put on the old input.
  beforeEach(() => {
    main = connectPage();
    page.innerHTML = `
      <p>Selected</p>
      <button>Button</button>
      <input value="text">
      <input type="checkbox">
      <textarea readonly>text</textarea>
      <div contenteditable><b>text</b></div>`;
  });

  afterEach(() => main.disconnect());

  const find = (selector: string) => page.querySelector<HTMLElement>(selector) as HTMLElement;

  /** Gives the last event of a type, which knows afterwards whether the browser was kept from it. */
  const lastEvent = async (type: string, act: () => Promise<void>) => {
    // Listening on the window in the capture phase sees the event even where a field stops its
    // propagation. "{Control>}o" presses two keys, so the last event is the one that counts.
    // Handlers further down run later, which is why the caller reads `defaultPrevented` only once
    // this has returned.
    const events: Event[] = [];
    const listen = (event: Event) => void events.push(event);
    window.addEventListener(type, listen, { capture: true });
    await act();
    window.removeEventListener(type, listen, { capture: true });

    return events.at(-1);
  };

  // Ctrl+T, Ctrl+3, Alt+Left and F5 have no command in the menu, and are still kept from the
  // browser. Ctrl+Plus has one, yet stays with the browser, so its role must not run as well.
  it.each([
    { keys: "{Control>}o", runs: "Open", isKept: true },
    { keys: "{Control>}m", runs: undefined, isKept: true }, // taken by the page
    { keys: "{Control>}t", runs: undefined, isKept: true },
    { keys: "{Control>}3", runs: undefined, isKept: true },
    { keys: "{Alt>}{ArrowLeft}", runs: undefined, isKept: true },
    { keys: "{F5}", runs: undefined, isKept: true },
    { keys: "{Control>}+", runs: undefined, isKept: false },
    { keys: "{Control>}0", runs: undefined, isKept: false },
    { keys: "{Control>}c", runs: undefined, isKept: false },
    { keys: "{Control>}{Shift>}i", runs: undefined, isKept: false },
    { keys: "{F11}", runs: undefined, isKept: false },
  ])("with $keys runs $runs, and keeps it from the browser: $isKept", async (expected) => {
    // Labels of clicked commands and names of roles land in one list, so an empty one proves that
    // neither ran.
    const run: string[] = [];
    const target = { page: main.peer, runRole: (role: string) => void run.push(role) };
    const menu = createApplicationMenu(main.services, () => [target]);
    const command = (label: string) => ({ label, click: () => void run.push(label) });
    menu.set([
      { ...command("Open"), accelerator: "CmdOrCtrl+O" },
      { ...command("Mute"), accelerator: "CmdOrCtrl+M" },
      { role: "zoomIn", accelerator: "CmdOrCtrl+Plus" },
    ]);
    // Fields like this are common. They must not let a Ctrl+N through to the browser.
    find("input").addEventListener("keydown", (event) => {
      event.stopPropagation();

      // Stands for a page that uses Ctrl+M itself: the key counts as taken, and "Mute" must not
      // run though its accelerator matches.
      if (event.key === "m") {
        event.preventDefault();
      }
    });
    find("input").focus();

    const event = await lastEvent("keydown", () => userEvent.keyboard(expected.keys));
    // The pressed accelerator reaches main as a message. The wait also gives a command that should
    // not run the time to show up.
    await new Promise((resolve) => setTimeout(resolve, 20));

    expect(run).toEqual(expected.runs ? [expected.runs] : []);
    expect(event?.defaultPrevented).toBe(expected.isKept);
  });

  // Both rows type "-" with Ctrl and differ only in the physical key. On Digit6 main has to zoom;
  // on Minus the browser does, and main must stay out of it.
  it.each([
    ["Digit6", ["zoomOut"]],
    ["Minus", []],
  ])("zooms out by a minus where the browser does not: on %s", async (code, expected) => {
    const run: string[] = [];
    const target = { page: main.peer, runRole: (role: string) => void run.push(role) };
    // The role and the click push the same name, so the row holds whichever of them main uses, but
    // fails if both run.
    createApplicationMenu(main.services, () => [target]).set([
      { role: "zoomOut", accelerator: "CmdOrCtrl+-", click: () => void run.push("zoomOut") },
    ]);
    // The event below is dispatched synchronously, so the page must have received the accelerators
    // by then.
    await new Promise((resolve) => setTimeout(resolve, 20));
    const press = { key: "-", code, ctrlKey: true, bubbles: true, cancelable: true };
    find("input").dispatchEvent(new KeyboardEvent("keydown", press));
    await new Promise((resolve) => setTimeout(resolve, 20));

    expect(run).toEqual(expected);
  });

  // Only the paragraph is selected, so only it offers "Copy". The read-only textarea cannot take a
  // "Paste", and the button and the checkbox get no menu.
  it.each([
    ["p", ["Copy", "Select All"]],
    ["button", []],
    ["input", ["Paste", "Select All"]],
    ["[type=checkbox]", []],
    ["textarea", ["Select All"]],
    ["b", ["Paste", "Select All"]],
  ])("shows a menu on text alone, and never its own: %s %j", async (selector, expected) => {
    serveTextMenu(main.services);
    createApplicationMenu(main.services, () => [{ page: main.peer, runRole: () => {} }]).set([]);
    getSelection()?.selectAllChildren(find("p"));
    const event = await lastEvent("contextmenu", () =>
      userEvent.click(find(selector), { button: "right" }),
    );
    // The page tells main what is under the pointer, and main asks it to show the menu: two
    // crossings before anything can be found.
    await new Promise((resolve) => setTimeout(resolve, 50));
    const menu = document.querySelector("desktop-modal")?.shadowRoot;
    // Disabled commands are left out here. Without a menu, `menu` is undefined and the list is
    // empty.
    const commands = [...(menu?.querySelectorAll("button:enabled > span") ?? [])];

    expect(event?.defaultPrevented).toBe(true);
    expect(commands.map(({ textContent }) => textContent)).toEqual(expected);
  });

  it.each([
    { on: "p", type: "Files", isRefused: true },
    { on: "input", type: "Files", isRefused: true },
    { on: "p", type: "text/uri-list", isRefused: true },
    { on: "input", type: "text/plain", isRefused: false },
  ])("refuses $type dropped on $on: $isRefused", ({ on, type, isRefused }) => {
    const dataTransfer = new DataTransfer();

    // `setData` takes only strings; a file has to be added as an item for the transfer to have the
    // type "Files".
    if (type === "Files") {
      dataTransfer.items.add(new File([], "config.yaml"));
    } else {
      dataTransfer.setData(type, "https://example.com/");
    }

    // Unless it is cancelable, `preventDefault` would do nothing and each row would read as not
    // refused.
    const event = new DragEvent("dragover", { dataTransfer, bubbles: true, cancelable: true });
    find(on).dispatchEvent(event);

    expect(event.defaultPrevented).toBe(isRefused);
  });
});
