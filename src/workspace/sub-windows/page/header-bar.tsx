import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import type { SubWindowContentProps } from "#shell/sub-windows/kinds/contracts.ts";
import { subWindowHeaderBarItemInjectionToken } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";

const sides = ["left", "right"] as const;

/** The controls of a sub-window. The system draws its title and buttons, so there is no bar without controls. */
export const HeaderBar = observer(
  ({ kindId, ...content }: SubWindowContentProps & { readonly kindId: string }) => {
    const logError = useInject(logErrorInjectionToken);
    const items = useInject(computedInjectManyWithMetaInjectionToken)(
      subWindowHeaderBarItemInjectionToken,
    )
      .get()
      .filter(({ instance }) => instance.kindId === undefined || instance.kindId === kindId)
      .toSorted((one, other) => one.instance.orderNumber - other.instance.orderNumber);

    if (items.length === 0) {
      return null;
    }

    return (
      <header>
        {sides.map((side) => (
          <div key={side}>
            {items
              .filter(({ instance }) => instance.side === side)
              .map(({ instance: { Component }, meta: { id } }) => (
                <FailureBoundary
                  key={id}
                  onFailure={(error) =>
                    logError(`The header bar item "${id}" failed to render`, error)
                  }
                >
                  <Component {...content} />
                </FailureBoundary>
              ))}
          </div>
        ))}
      </header>
    );
  },
);
