/*
 * Shows terminal sessions as tabs of the main view and keeps in a persisted map what each was
 * opened with. Presenting a terminal either focuses a tab with the same kind and reuse key or
 * opens one under a new random id, which serves as both tab id and session id. Title and content
 * look up their entry by that id and find the icon and the component by the entry's kind.
 */
import { observable } from "mobx";
import { observer } from "mobx-react";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  parseTerminalKindId,
  presentTerminalInjectionToken,
  type TerminalInput,
  terminalOfKindInjectionToken,
  terminalTabIconInjectionToken,
} from "#terminal/general-terminals/contracts.ts";
import {
  getRevealTerminalInjectable,
  getSessionTabInjectableBunch,
} from "#terminal/general-terminals/declaring/contracts.ts";
import { TerminalIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { getTabKind, type TabProps, useTabIconSize } from "#workspace/tabs/contracts.ts";

/** What a tab was opened with. The id of the tab is that of the session. */
type TerminalOfTab = {
  /**
   * Holds the kind and its scope in one text, which is parsed again to find the icon and the
   * component.
   */
  readonly kindId: string;
  readonly input: TerminalInput;
  readonly title: string;
  /**
   * Without it, a terminal is never reused.
   */
  readonly reuseKey?: string | undefined;
};

/** By the ids of the sessions. */
export const terminalsOfTabsInjectable = make("terminals-of-tabs", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["terminal-in-general", "tabs"],
    observable.map<string, TerminalOfTab>([], { deep: false }),
    isObject,
  ),
);

/**
 * Undefined both while the persisted map is not loaded and when it has no such session, so callers
 * must cope with a missing entry.
 */
const useTerminalOfTab = (sessionId: string): TerminalOfTab | undefined =>
  useInject(terminalsOfTabsInjectable).reactive.current()?.get(sessionId);

const Title = observer(({ tabId }: TabProps) => {
  const terminal = useTerminalOfTab(tabId);
  const $size = useTabIconSize();
  // Falls back to an empty id because the hook below has to run in every render, also while there
  // is no entry.
  const { kind, scopeIds } = parseTerminalKindId(terminal?.kindId ?? "");
  const [icon] = useInject(computedInjectManyInjectionToken)(
    terminalTabIconInjectionToken.for(kind).for(scopeIds),
  ).get();

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      {icon && terminal ? (
        <icon.Component input={terminal.input} $size={$size} />
      ) : (
        <TerminalIcon $size={$size} />
      )}
      <Span $font={{ textOverflow: "ellipsis" }}>{terminal?.title}</Span>
    </Div>
  );
});

const Content = observer(({ tabId }: TabProps) => {
  const terminal = useTerminalOfTab(tabId);
  const { kind, scopeIds } = parseTerminalKindId(terminal?.kindId ?? "");
  const [TerminalOfKind] = useInject(computedInjectManyInjectionToken)(
    terminalOfKindInjectionToken.for(kind).for(scopeIds),
  ).get();

  // Stands below the hooks, as React needs the same hooks in the same order each time. No entry
  // shows nothing; an entry whose kind has no component now shows the notice instead.
  if (!terminal) {
    return null;
  }

  return TerminalOfKind ? (
    <TerminalOfKind key={tabId} sessionId={tabId} input={terminal.input} />
  ) : (
    <InfoPanel>What this terminal was opened with is not there now.</InfoPanel>
  );
});

export const terminalTab = getSessionTabInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: getTabKind<TerminalOfTab>()("terminal"),
  Title,
  Component: Content,
  tabs: terminalsOfTabsInjectable,
});

export const presentTerminalInjectable = provide(
  presentTerminalInjectionToken,
  (di) =>
    async ({ kindId, input, startup: { title, reuseKey } }) => {
      // Waits until the persisted map is loaded, so that tabs from before can be found and no
      // second one is opened beside them.
      const terminals = await di.inject(terminalsOfTabsInjectable).promise();
      // Takes the id from the entry found, or undefined if there is none. The check for undefined
      // matters: two terminals without a key would otherwise count as equal. The kind is compared
      // too, so the same key in two kinds means two tabs.
      const [reused] =
        [...terminals].find(
          ([, terminal]) =>
            reuseKey !== undefined && terminal.kindId === kindId && terminal.reuseKey === reuseKey,
        ) ?? [];

      if (reused !== undefined) {
        await di.inject(terminalTab.focusTab)({ tabId: reused });
        return;
      }

      await di.inject(terminalTab.openTab)({
        tabId: di.inject(getRandomIdInjectionToken)(),
        input: { kindId, input, title, reuseKey },
      });
    },
);

export const revealTerminalTabInjectable = getRevealTerminalInjectable({
  id: "in-tab-of-main-view",
  instantiate: (di) => async (sessionId) => {
    // Focuses the tab just when this host has it. The answer tells the caller whether the session
    // was found here.
    const isOpen = await di.inject(terminalTab.tabIsOpen)()({ tabId: sessionId });

    if (isOpen) {
      await di.inject(terminalTab.focusTab)()({ tabId: sessionId });
    }

    return isOpen;
  },
});
