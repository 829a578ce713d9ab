import {
  type ComponentProps,
  type ComponentRef,
  type FunctionComponent,
  type JSX,
  type ReactNode,
  useState,
} from "react";
import type { ClassNames } from "#core/utilities/texts/css-names.ts";
import { type Contributions, createContributions } from "./contributions.ts";
import {
  type AnyElementProps,
  type ElementState,
  getPropsFor,
  getRefFor,
} from "./element-state.ts";
import type { Plugin, Props, PropsOf, Refs, Style } from "./plugin.ts";
import { getPropsFromPlugins } from "./props-from-plugins.ts";

type TagName = keyof JSX.IntrinsicElements;

/** What every element takes, beside the props of its tag and of its plugins. */
type CommonProps<Element> = {
  /** Further classes. In a record, those count whose value is truthy. */
  readonly $className?: ClassNames;
  /** Further style, also custom properties. `style` wins over it. */
  readonly $style?: Style | undefined;
  /** References beside `ref`, also in lists. */
  readonly $ref?: Refs<Element>;
};

export type ElementProps<Tag extends TagName, PluginProps> = ComponentProps<Tag> &
  CommonProps<ComponentRef<Tag>> &
  PluginProps;

/** A component for elements of a tag, whose props go through the plugins in their order. */
export const getElementComponent = <Tag extends TagName, const Plugins extends readonly Plugin[]>(
  tag: Tag,
  plugins: Plugins,
  /** Props of the tag for elements that are not given them. */
  defaults?: Props,
): FunctionComponent<ElementProps<Tag, PropsOf<Plugins>>> => {
  const applyPlugins = getPropsFromPlugins(plugins, defaults);
  const TagName = tag as unknown as FunctionComponent<AnyElementProps>;

  const ElementComponent = (given: AnyElementProps) => {
    const [element, setElement] = useState<ElementState>(() => ({}));
    const { props, refs, wrappers } = getPropsFor(element, given, applyPlugins, setElement);

    if (wrappers.length === 0) {
      return (
        <TagName {...props} ref={getRefFor(element, given, refs)}>
          {given.children}
        </TagName>
      );
    }

    element.contributions ??= createContributions();
    const { begin, end, ...contribute } = element.contributions;
    begin(props, refs);

    return wrappers.reduce<ReactNode>(
      (content, { Component, props: wrapperProps }) => (
        <Component {...wrapperProps} {...contribute}>
          {content}
        </Component>
      ),
      <DeferredElement TagName={TagName} element={element} given={given} getProps={end} />,
    );
  };

  return Object.assign(ElementComponent as FunctionComponent<never>, {
    displayName: `Element(${tag})`,
  }) as FunctionComponent<ElementProps<Tag, PropsOf<Plugins>>>;
};

/** Renders after the wrappers around it, so with all that they contribute. */
const DeferredElement = ({
  TagName,
  element,
  given,
  getProps,
}: {
  readonly TagName: FunctionComponent<AnyElementProps>;
  readonly element: ElementState;
  readonly given: AnyElementProps;
  readonly getProps: Contributions["end"];
}) => {
  const { props, refs } = getProps();

  return (
    <TagName {...props} ref={getRefFor(element, given, refs)}>
      {given.children}
    </TagName>
  );
};
