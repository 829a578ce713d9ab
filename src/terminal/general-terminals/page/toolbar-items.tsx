/*
 * Renders the toolbar items of a terminal from two sources, those contributed for every terminal
 * and those for its kind, merged into one order. Each item sits in an error boundary of its own,
 * so one that throws turns into a short message, is logged and reported under its id, and leaves
 * the rest standing.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useUnmovedContributions } from "#core/container/components/use-contributions.ts";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { Span } from "#ui/elements/elements.ts";
import { tellOthersOfContributionFailure } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import {
  everyTerminalToolbarItemInjectionToken,
  parseTerminalKindId,
  type TerminalInput,
  type TerminalToolbarItemProps,
  terminalToolbarItemInjectionToken,
} from "../contracts.ts";

export const TerminalToolbarItemErrorBoundary = ({
  source,
  children,
}: {
  /** Names the item in the logs. */
  readonly source: string;
  readonly children: ReactNode;
}) => {
  const di = useDi();
  const logError = useInject(logErrorInjectionToken);

  return (
    <FailureBoundary
      onFailure={(error) => {
        logError(`[TERMINAL]: the toolbar item "${source}" failed to render`, error);
        tellOthersOfContributionFailure(di, error, { surface: "terminal-toolbar", id: source });
      }}
      renderFailure={() => (
        <Span $font={{ size: "s", noWrap: true }}>A toolbar item could not be shown.</Span>
      )}
    >
      {children}
    </FailureBoundary>
  );
};

/** The toolbar items that features have for terminals, and for those of the kind. */
export const TerminalToolbarItems = observer(
  ({
    kindId = "",
    input = [],
    ...terminal
  }: Omit<TerminalToolbarItemProps, "input"> & {
    readonly kindId?: string | undefined;
    readonly input?: TerminalInput | undefined;
  }) => {
    // The id carries both kind and scope: `one:top` leads to the items that `one` registered for
    // `top`, not to those of another extension with a kind of that name.
    const { kind, scopeIds } = parseTerminalKindId(kindId);
    const [forEvery, handlers] = useUnmovedContributions(everyTerminalToolbarItemInjectionToken);
    const [forKind, handlersForKind] = useUnmovedContributions(
      terminalToolbarItemInjectionToken.for(kind).for(scopeIds),
    );

    // Sorting comes after merging, so an item of the kind numbered 15 would stand between general
    // ones numbered 10 and 20. The ids become React keys in one list, so they have to differ
    // across both sources.
    const items = orderByOrderNumber([
      ...forEvery.map((item) => ({ ...item, content: <item.Component {...terminal} /> })),
      ...forKind.map((item) => ({
        ...item,
        content: <item.Component {...terminal} input={input} />,
      })),
    ]);

    // Two elements, since spreading both sets of handlers on one would let the second replace
    // handlers of the same name from the first. `display: contents` gives them no box, so the
    // items take part directly in the layout of the parent.
    return (
      <div style={{ display: "contents" }} {...handlers}>
        <div style={{ display: "contents" }} {...handlersForKind}>
          {items.map(({ id, content }) => (
            <TerminalToolbarItemErrorBoundary key={id} source={id}>
              {content}
            </TerminalToolbarItemErrorBoundary>
          ))}
        </div>
      </div>
    );
  },
);
