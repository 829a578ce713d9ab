import {
  type ComponentProps,
  type ComponentRef,
  type FunctionComponent,
  type JSX,
  type ReactNode,
  useState,
  useSyncExternalStore,
} from "react";
import type { ClassNames } from "#core/utilities/texts/css-names.ts";
import { type Contributions, createContributions } from "./contributions.ts";
import { holdsTheSame } from "./holds-the-same.ts";
import type { Plugin, PropsOf, Refs, Style } from "./plugin.ts";
import { getPropsFromPlugins, type Props, type PropsFromPlugins } from "./props-from-plugins.ts";
import { createReactiveRendering, type ReactiveRendering } from "./reactive-rendering.ts";
import { createReferences, type References } from "./references.ts";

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

/** The compiler can't follow the props of all tags at once. */
type AnyProps = ElementProps<"div", unknown>;

/** A component for elements of a tag, whose props go through the plugins in their order. */
export const getElementComponent = <Tag extends TagName, const Plugins extends readonly Plugin[]>(
  tag: Tag,
  plugins: Plugins,
): FunctionComponent<ElementProps<Tag, PropsOf<Plugins>>> => {
  const applyPlugins = getPropsFromPlugins(plugins);
  const TagName = tag as "div";

  const ElementComponent = ({ ref, $ref, children, ...given }: AnyProps) => {
    const [element] = useState(createElementState);
    const { rendering } = element;
    const version = useSyncExternalStore(rendering.subscribe, rendering.getVersion);

    if (!element.result || element.version !== version || !holdsTheSame(element.given, given)) {
      element.result = rendering.track(() => applyPlugins(given, element.pluginStates));
      element.given = given;
      element.version = version;
    }

    const { props, refs, wrappers } = element.result;

    if (wrappers.length === 0) {
      return (
        <TagName
          {...props}
          ref={refs.length > 0 || $ref ? shareElement(element, [ref, $ref, refs]) : ref}
        >
          {children}
        </TagName>
      );
    }

    element.contributions ??= createContributions();
    const { begin, end, ...contribute } = element.contributions;
    begin(props);

    return wrappers.reduce<ReactNode>(
      (content, { Component, props: wrapperProps }) => (
        <Component {...wrapperProps} {...contribute}>
          {content}
        </Component>
      ),
      <DeferredElement
        TagName={TagName}
        element={element}
        getContributions={end}
        refs={[ref, $ref, refs]}
      >
        {children}
      </DeferredElement>,
    );
  };

  return Object.assign(ElementComponent as FunctionComponent<never>, {
    displayName: `Element(${tag})`,
  }) as FunctionComponent<ElementProps<Tag, PropsOf<Plugins>>>;
};

/** What is kept for an element as long as it is there. Most need neither references nor contributions. */
type ElementState = {
  readonly rendering: ReactiveRendering;
  readonly pluginStates: Map<Plugin, unknown>;
  given: Props;
  version: number;
  result?: PropsFromPlugins;
  references?: References;
  contributions?: Contributions;
};

const createElementState = (): ElementState => ({
  rendering: createReactiveRendering(),
  pluginStates: new Map(),
  given: {},
  version: 0,
});

/** Hands the element to all that want it, by the one reference that React is given. */
const shareElement = (element: ElementState, refs: Refs<HTMLElement>) => {
  element.references ??= createReferences();
  element.references.setRefs(refs);

  return element.references.setElement;
};

/** Renders after the wrappers around it, so with all that they contribute. */
const DeferredElement = ({
  TagName,
  element,
  refs: ownRefs,
  getContributions,
  children,
}: {
  readonly TagName: "div";
  readonly element: ElementState;
  readonly refs: Refs<HTMLElement>;
  readonly getContributions: Contributions["end"];
  readonly children: ReactNode;
}) => {
  const { props, refs } = getContributions();

  return (
    <TagName {...props} ref={shareElement(element, [ownRefs, refs])}>
      {children}
    </TagName>
  );
};
