import { type ComponentType, type ReactNode, useLayoutEffect, useMemo, useState } from "react";
import type { Di } from "../di.ts";
import { type ComponentDi, useDi } from "./use-inject.ts";

type Options<InnerProps, OuterProps> = {
  /** What shows until the props are there. */
  readonly getPlaceholder?: (props: OuterProps) => ReactNode;
  readonly getProps: (
    di: Pick<Di, "inject" | "injectMany">,
    props: OuterProps,
  ) => InnerProps | Promise<InnerProps>;
};

/**
 * A component whose props are computed from the container. The props that it is given reach the wrapped
 * component only through `getProps`.
 */
export const withInjectables = <InnerProps extends object, OuterProps extends object>(
  Component: ComponentType<InnerProps>,
  { getPlaceholder = () => null, getProps }: Options<InnerProps, OuterProps>,
) => {
  const WithComputedProps = ({
    di,
    outerProps,
    forwardedRef,
  }: {
    readonly di: ComponentDi;
    readonly outerProps: OuterProps;
    readonly forwardedRef: unknown;
  }) => {
    const view = useMemo(() => ({ inject: di.inject, injectMany: di.injectMany }), [di]);
    const [innerProps, setInnerProps] = useState<InnerProps>();

    useLayoutEffect(() => {
      let isCurrent = true;
      const props = getProps(view, outerProps);

      if (!(props instanceof Promise)) {
        setInnerProps(props);

        return;
      }

      props.then(
        (value) => isCurrent && setInnerProps(value),
        // Thrown while rendering, so that the nearest error boundary shows it.
        (error) =>
          isCurrent &&
          setInnerProps(() => {
            throw error;
          }),
      );

      return () => {
        isCurrent = false;
      };
    }, [view, outerProps]);

    return innerProps ? (
      <Component {...innerProps} {...(forwardedRef ? { ref: forwardedRef } : {})} />
    ) : (
      getPlaceholder(outerProps)
    );
  };

  const WithInjectables = ({ ref, ...props }: OuterProps & { readonly ref?: unknown }) => (
    <WithComputedProps
      di={useDi()}
      outerProps={props as unknown as OuterProps}
      forwardedRef={ref}
    />
  );

  return WithInjectables;
};
