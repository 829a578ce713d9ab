import type { ComponentType, CSSProperties, HTMLAttributes, ReactNode, Ref } from "react";
import type { Injectable } from "#core/container/alias.ts";
import type { Intersection } from "./intersection.ts";

export type Props = Readonly<Record<string, unknown>>;

/** Inline style, also with custom properties: `{ "--row-height": "24px" }` */
export type Style = CSSProperties & { readonly [name: `--${string}`]: string | number };

/** The references that are to be handed an element. Lists may be nested. */
export type Refs<Element> = Ref<Element> | undefined | readonly Refs<Element>[];

/** The props of a wrapper beside its own. A wrapper renders its children exactly once. */
export type WrapperProps = {
  /** Hands the element over, as a reference does. */
  readonly contributeRef: (ref: Ref<HTMLElement>) => void;
  /**
   * Sets props of the element; handlers run after those that it has. The element takes them over only
   * when it renders itself, so handlers have to read the wrapper's latest state.
   */
  readonly contributeProps: (props: HTMLAttributes<HTMLElement>) => void;
  readonly children: ReactNode;
};

/** A component that is put around an element. React makes the element anew when one comes or goes. */
export type Wrapper = {
  readonly Component: ComponentType<WrapperProps>;
  readonly props: object;
};

export const getWrapper = <Props extends object>(
  Component: ComponentType<Props & WrapperProps>,
  props: Props,
): Wrapper => ({ Component: Component as ComponentType<WrapperProps>, props });

type ClassName = string | false | undefined;

/** The changes that a plugin makes to an element. */
export type Changes = {
  readonly classes?: ClassName | readonly ClassName[];
  readonly style?: Style | undefined;
  readonly ref?: Ref<HTMLElement>;
  /** Stands around those of earlier plugins. */
  readonly wrapper?: Wrapper;
  /** Take the place of the element's own, for later plugins too. One that is undefined is taken away. */
  readonly props?: Props;
};

/** Turns some `$`-props of an element into what HTML knows, or into the `$`-props of later plugins. */
export type Plugin<Props = unknown> = {
  /** The props that it stands for. It runs only while one of them is given. */
  readonly props: readonly string[];
  readonly getChanges: (props: never, state: never) => Changes;
  /** Makes what the plugin keeps for an element as long as that is there. */
  readonly createState?: () => unknown;
  /** Otherwise a prop that is false, 0 or an empty text counts as not given. */
  readonly takesFalsy?: boolean;
  readonly stylesheet?: Injectable;
  /** Is there for its type alone. */
  readonly propTypes?: Props;
};

/** The props of all plugins in a list. */
export type PropsOf<Plugins extends readonly Plugin[]> = Flat<
  Intersection<PropsOfEach<Plugins>[number]>
>;

type PropsOfEach<Plugins extends readonly Plugin[]> = {
  readonly [Position in keyof Plugins]: Plugins[Position] extends Plugin<infer Props>
    ? Props
    : never;
};

/** One record in place of many, which reads better in messages. */
type Flat<Props> = { readonly [Name in keyof Props]: Props[Name] };

/** Only what is no handler may also be `false`, so that components can call what they are given by `?.`. */
type Optional<Props> = {
  readonly [Name in keyof Props]?:
    | Props[Name]
    | (NonNullable<Props[Name]> extends (...args: never) => unknown
        ? undefined
        : false | undefined);
};

/**
 * Declares a plugin. The elements that have it take the props that it stands for:
 *
 *     export const sizePlugin = getPlugin({
 *       props: ["$size"],
 *       getChanges: ({ $size }: { readonly $size?: TShirtSize }) => ({
 *         props: { $width: $size, $height: $size },
 *       }),
 *     });
 *
 * Only a plugin with a state may read observable values (the element is rendered again when they change)
 * and use hooks that just read a context, as `useInject` does. Others belong in a wrapper, since a plugin
 * runs only while its props are given.
 */
export const getPlugin = <
  Name extends string,
  Props extends { readonly [Prop in Name]?: unknown },
  State = undefined,
>(plugin: {
  readonly props: readonly Name[];
  readonly getChanges: (props: Props, state: State) => Changes;
  readonly createState?: () => State;
  readonly takesFalsy?: boolean;
  readonly stylesheet?: Injectable;
}): Plugin<Optional<Pick<Props, Name>>> => plugin;
