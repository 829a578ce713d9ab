/*
 * Keeps the component that the palette shows in one observable box, and renders a modal around it
 * for as long as the box is filled. Opening gathers the entries, wraps them in a component and
 * puts that into the box; closing empties the box, which takes the modal away. The two shortcuts
 * and the request from the application menu all end in the same open function. Since the box takes
 * any component, a command can put its own content, such as the picker for clusters, into the same
 * modal.
 */
import { type IComputedValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentType, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
import { FullScreenModal, getTopmostModal } from "#ui/components/modals/modal.tsx";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { Div, Span } from "#ui/elements/elements.ts";
import { focusViewInFrontInjectionToken } from "#workspace/main-view/contracts.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  closeCommandPaletteInjectionToken,
  openCommandPaletteChannel,
  openCommandPaletteInjectionToken,
  type PaletteEntry,
  showInCommandPaletteInjectionToken,
} from "../contracts.ts";
import { getPaletteEntriesInjectable } from "./entries.ts";
import { findEntries } from "./find-entries.ts";
import { PaletteSelect } from "./palette-select.tsx";

/** The content of the palette. Nothing while it is closed. */
export const paletteContentInjectable = make("command-palette-content", () =>
  observable.box<ComponentType | undefined>(undefined, { deep: false }),
);

export const showInCommandPaletteInjectable = provide(showInCommandPaletteInjectionToken, (di) => {
  const content = di.inject(paletteContentInjectable);

  // Replaces whatever is shown, so a command can go from one content to the next without closing
  // the modal in between.
  return (Component) => runInAction(() => content.set(Component));
});

export const closeCommandPaletteInjectable = provide(closeCommandPaletteInjectionToken, (di) => {
  const content = di.inject(paletteContentInjectable);

  // Undefined is the closed state. Closing a palette that is closed already sets the same value
  // again, so no observer runs.
  return () => runInAction(() => content.set(undefined));
});

const EntryLabel = ({ title, detail, keys }: PaletteEntry) => {
  const isMac = useInject(isMacInjectable);

  // On a Mac, "Ctrl+K" shows as "⌘K". Only the first "Ctrl+" is replaced, and an entry without
  // keys leaves the place at the right empty.
  return (
    <Div $flex={{ gap: "xs" }} $width="full">
      <Span $flexChild="fixed">{title}</Span>
      <Span $color="textMuted" $font={{ textOverflow: "ellipsis" }}>
        {detail}
      </Span>
      <Span $color="textMuted" $flexChild="fixed" $style={{ marginLeft: "auto" }}>
        {isMac ? keys?.replace("Ctrl+", "⌘") : keys}
      </Span>
    </Div>
  );
};

type Props = {
  readonly entries: IComputedValue<readonly PaletteEntry[]>;
  readonly searchPreset: string;
};

/**
 * Reads the computed entries while it renders, so as an observer it follows changes of them while
 * the palette is open.
 */
const Commands = observer(({ entries, searchPreset }: Props) => {
  // The preset counts only for the first render. Afterwards the text belongs to the user.
  const [typed, setTyped] = useState(searchPreset);
  const close = useInject(closeCommandPaletteInjectionToken);
  const focusView = useInject(focusViewInFrontInjectionToken);

  const choose = async ({ isView, run }: PaletteEntry) => {
    // Before the palette is gone, which would give the keyboard back to whatever had it, such as a shell.
    if (isView) {
      focusView();
    }

    // Has to come before the command runs: a command may show its own content in the palette, as
    // the one for selecting a cluster does, and closing afterwards would remove that content
    // again.
    close();
    // Awaited so that the second focus comes when the view has been opened. If the command fails,
    // that focus is skipped, but the palette is closed by then.
    await run();

    // The view may stand in another group.
    if (isView) {
      focusView();
    }
  };

  // The entries are filtered by findEntries already, so the null filter, which overrides the
  // default of PaletteSelect, keeps the list from being filtered twice. Changes of the input with
  // another action than typing are ignored, so they cannot clear the text.
  return (
    <PaletteSelect
      id="select-command-input"
      placeholder="Search commands..."
      inputValue={typed}
      onInputChange={(text, { action }) => action === "input-change" && setTyped(text)}
      filterOption={null}
      // An object has several entries of one name, such as the logs of its containers.
      options={findEntries(entries.get(), typed).map((entry) => ({
        value: [entry.id, entry.title, entry.detail].join(),
        label: entry.title,
        entry,
      }))}
      formatOptionLabel={({ entry }) => <EntryLabel {...entry} />}
      onChange={(option) => option && choose(option.entry)}
    />
  );
});

/**
 * Also tells the palette from other dialogs in the listener below. The stylesheet spells the name
 * out, so the two have to change together.
 */
const paletteClass = "CommandPalette";

export const openCommandPaletteInjectable = provide(openCommandPaletteInjectionToken, (di) => {
  const show = di.inject(showInCommandPaletteInjectionToken);

  const getEntries = di.inject(getPaletteEntriesInjectable);

  return ({ searchPreset = "" } = {}) => {
    // Gathered once for each opening and outside the component, so typing does not ask the sources
    // again.
    const entries = getEntries();
    // The arrow function is a new component type each time. Opening the palette while it is open
    // thus makes React mount it afresh, with the new preset in place of the text typed so far.
    show(() => <Commands entries={entries} searchPreset={searchPreset} />);
  };
});

export const openCommandPaletteShortcutInjectable = getInjectable({
  id: "open-command-palette-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    binding: di.inject(getBindingInjectionToken)({
      darwin: { command: true, shift: true, code: "KeyP" },
      linuxOrWindows: { ctrl: true, shift: true, code: "KeyP" },
    }),
    invoke: () => di.inject(openCommandPaletteInjectionToken)(),
  }),
});

/** By a colon, as in programs for terminals, wherever nothing is written. */
export const openCommandPaletteByColonInjectable = getInjectable({
  id: "open-command-palette-by-colon",
  injectionToken: keyboardMouseShortcutInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    // Compares the character and not the position of the key, since the colon is on different keys
    // in different keyboard layouts. Bindings also get mouse events, which the first check rules
    // out. The selector matches inputs, text areas and editable elements, where a colon has to
    // stay plain text.
    binding: (event) =>
      event instanceof KeyboardEvent &&
      event.key === ":" &&
      !(event.target as Element).matches(":read-write, [role=textbox]"),
    invoke: () => di.inject(openCommandPaletteInjectionToken)(),
  }),
});

export const openCommandPaletteListener = getWindowRequestListenerInjectableBunch({
  id: "open-command-palette",
  channel: openCommandPaletteChannel,
  windows: ["application"],
  handler: {
    consumptions: [openCommandPaletteInjectionToken],
    // By its keys in the application menu, which reach it also while a dialog is open.
    instantiate: (di) => () => () => {
      const modal = getTopmostModal();

      // Opens when no modal is there, or when the topmost one is the palette, whose content is
      // then replaced by the list of commands. Under any other dialog the request does nothing.
      if (!modal || modal.matches(`.${paletteClass}`)) {
        di.inject(openCommandPaletteInjectionToken)()();
      }
    },
  },
});

const CommandPalette = observer(() => {
  const Content = useInject(paletteContentInjectable).get();
  const close = useInject(closeCommandPaletteInjectionToken);

  return (
    Content && (
      <FullScreenModal
        show
        closeable
        onClose={close}
        onKeyDown={(event) => {
          // PaletteSelect stops the Escape that it handles itself. This one is for when the focus
          // is elsewhere in the modal, and it keeps the key from handlers further out.
          if (event.key === "Escape") {
            event.stopPropagation();
            close();
          }
        }}
        className={paletteClass}
      >
        <div role="dialog" aria-modal aria-label="Command palette">
          <Content />
        </div>
      </FullScreenModal>
    )
  );
});

export const commandPaletteInWindowInjectable = getInjectable({
  id: "command-palette",
  injectionToken: reactApplicationChildInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: () => CommandPalette,
});

/**
 * The dialog is 560px wide until the window gets narrow: at 800px, 90vw would be 720px, so 560px
 * wins, while at 500px it shrinks to 450px.
 */
export const commandPaletteStylesheet = asStylesheet({
  id: "catalog/command-palette",
  css: `
.CommandPalette {
  align-items: flex-start;
  padding-top: 10vh;

  > [role="dialog"] { width: min(560px, 90vw); }
}
`,
});
