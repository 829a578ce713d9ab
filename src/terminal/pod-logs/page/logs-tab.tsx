/*
 * Shows the logs of one dock tab: the toolbar, then the list of lines or the reason why there is
 * none, with a spinner while no reason is known. The lines, the pattern and the active match come
 * from the search model that the toolbar also works on. When the user steps through matches, the
 * toolbar moves the active match in that model and then calls back, and the list scrolls to it.
 * The range of lines in view flows the other way, from the list into shared state.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useCallback, useMemo, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { SubjectIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel, Notice } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { getShortcutForFocusingFocusableItemBunch } from "#ui/components/shortcuts/focus-shortcuts.ts";
import { Div } from "#ui/elements/elements.ts";
import { type DockTabProps, dockShortcutScope } from "#workspace/dock/contracts.ts";
import { getDockTabInjectableBunch } from "#workspace/dock/declaring/contracts.ts";
import { type LogLine, podLogsDockTabType } from "../contracts.ts";
import { formatLine } from "../format-line.ts";
import { findMatchesInLine } from "../search-lines.ts";
import { getTextWidth } from "../text-widths.ts";
import { LogList, type LogListHandle } from "./log-list.tsx";
import { type LinePart, LogRow } from "./log-row.tsx";
import { LogsToolbar, logSearchInputId } from "./logs-toolbar.tsx";
import { logOptionsInjectable, logsTabData } from "./tab-data.ts";

const LogsTab = observer((tab: DockTabProps) => {
  const { search, format, visibleRange, whyNothingIsShown, loadOlder, clusterIsReady } = useInject(
    logsTabData.data,
    tab,
  );
  const { wrapsLines } = useInject(logOptionsInjectable);
  const list = useRef<LogListHandle>(null);
  const lines = search.lines.get();
  const lineFormat = format.get();
  const pattern = search.pattern.get();
  const active = search.active.get();

  // Stays the same function until the format changes. The width is measured on this very text, so
  // both change together.
  const toText = useCallback(
    (line: LogLine) => formatLine(line, lineFormat).formattedMessage,
    [lineFormat],
  );
  const getWidth = useCallback((line: LogLine) => getTextWidth(toText(line)), [toText]);
  // The active match belongs to the row whose line is the same object, not merely one with equal
  // text. Other rows get no active index.
  const itemContent = useMemo(
    () => (line: LogLine, _: number, parts: readonly LinePart[] | undefined) => (
      <LogRow
        parts={parts}
        line={line}
        format={lineFormat}
        pattern={pattern}
        activeIndex={line === active?.line ? active.indexInLine : undefined}
      />
    ),
    [lineFormat, pattern, active],
  );

  const onRangeChanged = useCallback(
    (range: { readonly start: number; readonly end: number }) =>
      runInAction(() => visibleRange.set(range)),
    [visibleRange],
  );

  // Reads the active match from the model and not from the last render, because the toolbar calls
  // this right after moving it, before the component has rendered again. Nothing is scrolled if
  // the line of the match is not in the list.
  const showActiveMatch = () => {
    const match = search.active.get();
    const index = match ? lines.indexOf(match.line) : -1;

    if (match && pattern && index !== -1) {
      // The position is where the match starts in its line: with matches at 4 and 20 and an
      // indexInLine of 1, it is 20.
      const position = findMatchesInLine(match.line, lineFormat, pattern)[match.indexInLine]?.start;
      list.current?.scrollToIndex({ index, align: "center", position: position ?? 0 });
    }
  };

  return (
    <Div $flex={{ direction: "vertical" }} $height="full">
      <LogsToolbar tab={tab} onSearch={showActiveMatch} />
      {lines.length > 0 ? (
        <LogList
          ref={list}
          logLines={lines}
          initialScrollIndex={lines.length - 1}
          onRangeChanged={onRangeChanged}
          onNearTop={loadOlder}
          itemContent={itemContent}
          getWidth={getWidth}
          toText={toText}
          wrapLines={wrapsLines.get()}
        />
      ) : (
        <InfoPanel>{whyNothingIsShown.get() ?? <Spinner />}</InfoPanel>
      )}
      {lines.length > 0 && !clusterIsReady.get() && (
        <Notice role="status" $margin="s">
          The cluster is not connected. New lines come once it is.
        </Notice>
      )}
    </Div>
  );
});

export const podLogsTab = getDockTabInjectableBunch({
  type: podLogsDockTabType,
  Icon: () => <SubjectIcon $size="m" />,
  Component: LogsTab,
});

export const focusLogSearchShortcut = getShortcutForFocusingFocusableItemBunch({
  scope: dockShortcutScope,
  focusableId: logSearchInputId,
});
