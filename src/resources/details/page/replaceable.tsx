import { observer } from "mobx-react";
import { type ComponentType, useMemo } from "react";
import type { Alias } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectMaybeWithMetaInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";

type ViewToken<Props> = Alias<() => ComponentType<Props>>;

/** What others have registered in the place of a view, if they have. */
export const useReplacement = <Props extends object>(
  token: ViewToken<Props>,
): ComponentType<Props> | undefined => {
  const found = useInject(computedInjectMaybeWithMetaInjectionToken)(token).get();

  return useMemo(
    () =>
      found &&
      ((props: Props) => (
        <ContributionErrorBoundary<object>
          surface={token.id}
          id={found.meta.id}
          Contribution={found.instance as ComponentType<object>}
          contributionProps={props}
        />
      )),
    [found, token],
  );
};

/** A view that makes way for the one that is registered on a token. */
export const replaceable = <Props extends object>(
  token: ViewToken<Props>,
  OwnView: ComponentType<Props>,
): ComponentType<Props> =>
  observer((props: Props) => {
    const View = useReplacement(token) ?? OwnView;

    return <View {...props} />;
  });
