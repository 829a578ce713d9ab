/*
 * Builds objects that are React components and injection tokens at once: rendering one injects the
 * component registered on it and passes its own props on. Both factories first create the
 * component and then hand it to the token factory as `target`. Rendering uses that same `target`
 * as the alias to inject, so it works only once the token's members are on it.
 */
import type { ComponentType } from "react";
import {
  type AnyToken,
  getInjectionToken,
  getInjectionToken2,
  type InjectionToken,
  type InjectionToken2,
} from "../injection-token.ts";
import { useInject } from "./use-inject.ts";
import { withPlaceholder } from "./with-placeholder.tsx";

type Options<Props> = {
  readonly id: string;
  /** Shows while the component that is registered suspends. */
  readonly PlaceholderComponent?: ComponentType<Props>;
  readonly speciality?: unknown;
  readonly tags?: readonly unknown[];
};

type AnySpecialise = (specifier: never) => unknown;

export type InjectionTokenComponent<Props> = ComponentType<Props> &
  InjectionToken<ComponentType<Props>, void, (specifier: string) => InjectionTokenComponent<Props>>;

/**
 * A token that is rendered like a component, and shows the component that is registered on it:
 *
 *     export const StatusBar = getInjectionTokenComponent<{ clusterId: string }>({ id: "status-bar" });
 */
export const getInjectionTokenComponent = <Props extends object>({
  PlaceholderComponent,
  specificInjectionTokenFactory = (specifier) =>
    getInjectionTokenComponent<Props>({
      id: specifier,
      speciality: specifier,
      ...(PlaceholderComponent ? { PlaceholderComponent } : {}),
    }),
  ...options
}: Options<Props> & {
  /**
   * The default makes, for the specifier "x", a component token whose id and speciality are both
   * "x"; it keeps the placeholder but not the tags.
   */
  readonly specificInjectionTokenFactory?: (specifier: string) => InjectionTokenComponent<Props>;
}): InjectionTokenComponent<Props> => {
  const target = createTarget(PlaceholderComponent);

  // The result is dropped: the token's members have to end up on `target` itself, which is what
  // callers get.
  getInjectionToken({ ...options, target, specificInjectionTokenFactory });

  return target as InjectionTokenComponent<Props>;
};

type TokenComponent2<Props, Specialise extends AnySpecialise> = ComponentType<Props> &
  InjectionToken2<() => ComponentType<Props>, "one", Specialise>;

/** The same as a token of the second form. */
export const getInjectionTokenComponent2 = <Props extends object>(
  ...parameters: readonly [options: Options<Props>]
) => {
  const [options] = parameters;

  if (parameters.length !== 1) {
    // Without arguments `options` is undefined in spite of its type, so the message then leaves
    // the id out.
    const id = (options as Options<Props> | undefined)?.id;

    throw new Error(
      `Tried to create injection token component${id ? ` "${id}"` : ""} with ${parameters.length} arguments; getInjectionTokenComponent2 takes exactly one (options).`,
    );
  }

  // The second call lets `Specialise` be inferred while `Props` is written out, as TypeScript
  // can't infer only some type arguments of one call.
  return <Specialise extends AnySpecialise = (specifier: unknown) => AnyToken>(
    specificInjectionTokenFactory?: Specialise,
  ) => {
    const { PlaceholderComponent, ...tokenOptions } = options;
    const target = createTarget(PlaceholderComponent);
    const getToken = getInjectionToken2<() => ComponentType<Props>>({
      ...tokenOptions,
      target,
      cardinality: "one",
    });

    return (specificInjectionTokenFactory
      ? getToken(specificInjectionTokenFactory)
      : getToken()) as unknown as TokenComponent2<Props, Specialise>;
  };
};

const createTarget = <Props extends object>(
  PlaceholderComponent: ComponentType<Props> | undefined,
): ComponentType<Props> => {
  const target = withPlaceholder<Props>((props) => {
    // `target` is read only while rendering, when the constant is already assigned. A suspending
    // injection happens inside the boundary of `withPlaceholder`, so the placeholder can show.
    const Component = useInject(target as unknown as InjectionToken<ComponentType<Props>>);

    return <Component {...props} />;
  }, PlaceholderComponent);

  Object.defineProperty(target, "displayName", {
    configurable: true,
    // A getter, because `target` has no token id yet when this is defined.
    get: () => `InjectionTokenComponent(${(target as unknown as AnyToken).id})`,
  });

  return target;
};
