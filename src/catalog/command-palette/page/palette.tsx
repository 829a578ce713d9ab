import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { FullScreenModal } from "#ui/components/modals/modal.tsx";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  closeCommandPaletteInjectionToken,
  commandPaletteEntriesReactiveInjectionToken,
  openCommandPaletteChannel,
  openCommandPaletteInjectionToken,
  showInCommandPaletteInjectionToken,
} from "../contracts.ts";
import { PaletteSelect } from "./palette-select.tsx";

/** The content of the palette. Nothing while it is closed. */
export const paletteContentInjectable = make("command-palette-content", () =>
  observable.box<ComponentType | undefined>(undefined, { deep: false }),
);

export const showInCommandPaletteInjectable = provide(showInCommandPaletteInjectionToken, (di) => {
  const content = di.inject(paletteContentInjectable);

  return (Component) => runInAction(() => content.set(Component));
});

export const closeCommandPaletteInjectable = provide(closeCommandPaletteInjectionToken, (di) => {
  const content = di.inject(paletteContentInjectable);

  return () => runInAction(() => content.set(undefined));
});

const Commands = observer(({ searchPreset }: { readonly searchPreset?: string | undefined }) => {
  const entries = useInject(commandPaletteEntriesReactiveInjectionToken).get();
  const close = useInject(closeCommandPaletteInjectionToken);

  return (
    <PaletteSelect
      id="select-command-input"
      placeholder="Search commands..."
      searchPreset={searchPreset}
      options={entries.map(({ id, title }) => ({ value: id, label: title }))}
      onChange={(option) => {
        close();
        void entries.find(({ id }) => id === option?.value)?.run();
      }}
    />
  );
});

export const openCommandPaletteInjectable = provide(openCommandPaletteInjectionToken, (di) => {
  const show = di.inject(showInCommandPaletteInjectionToken);

  return ({ searchPreset } = {}) => show(() => <Commands searchPreset={searchPreset} />);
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

export const openCommandPaletteListenerInjectable = getMessageChannelListenerInjectable({
  id: "open-command-palette",
  channel: openCommandPaletteChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => () => di.inject(openCommandPaletteInjectionToken)(),
});

const CommandPalette = observer(() => {
  const Content = useInject(paletteContentInjectable).get();
  const close = useInject(closeCommandPaletteInjectionToken);

  return (
    Content && (
      <FullScreenModal show closeable onClose={close} className="CommandPalette">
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
