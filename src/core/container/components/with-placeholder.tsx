import { type ComponentType, Suspense } from "react";

/** Lets a placeholder show while the component suspends. Without one, whoever is above has to. */
export const withPlaceholder = <Props extends object>(
  Component: ComponentType<Props>,
  PlaceholderComponent: ComponentType<Props> | undefined,
): ComponentType<Props> =>
  PlaceholderComponent
    ? (props) => (
        <Suspense fallback={<PlaceholderComponent {...props} />}>
          <Component {...props} />
        </Suspense>
      )
    : (props) => <Component {...props} />;
