import type { Ref } from "react";
import { getOrInsert, getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { type ClassNames, cssNames } from "#core/utilities/texts/css-names.ts";
import type { Changes, Plugin, Style, Wrapper } from "./plugin.ts";

export type Props = Readonly<Record<string, unknown>>;

export type PropsFromPlugins = {
  /** Those that HTML knows. */
  readonly props: Props;
  readonly refs: readonly Ref<HTMLElement>[];
  /** The first stands closest to the element. */
  readonly wrappers: readonly Wrapper[];
};

/** What has come together so far. */
type Draft = {
  readonly props: Record<string, unknown>;
  readonly isDue: boolean[];
  readonly classes: string[];
  readonly refs: Ref<HTMLElement>[];
  readonly wrappers: Wrapper[];
  style: Style | undefined;
};

/**
 * Gives a function that runs the plugins, one after the other, over the props of an element. It works
 * for thousands of elements at a time, so it finds the few plugins that an element needs by the props
 * that are there, and spares lists and records where it can.
 */
export const getPropsFromPlugins = (plugins: readonly Plugin[]) => {
  const positionsByProp = getPositionsByProp(plugins);

  const setProps = ({ props, isDue }: Draft, changed: Props) => {
    for (const name in changed) {
      const value = changed[name];

      if (value === undefined) {
        continue;
      }

      props[name] = value;

      for (const position of positionsByProp.get(name) ?? none) {
        isDue[position] ||= value !== false || plugins[position]?.takesFalse === true;
      }
    }
  };

  return (given: Props, states: Map<Plugin, unknown>): PropsFromPlugins => {
    const draft: Draft = {
      props: {},
      isDue: [],
      classes: [],
      refs: [],
      wrappers: [],
      style: undefined,
    };
    setProps(draft, given);

    // It grows as plugins set props of later ones.
    for (let position = 0; position < draft.isDue.length; position++) {
      const plugin = plugins[position];

      if (draft.isDue[position] && plugin?.getChanges) {
        const state = plugin.createState && getOrInsertWith(states, plugin, plugin.createState);
        const changes = plugin.getChanges(draft.props as never, state as never);
        add(draft, changes);

        if (changes.props) {
          setProps(draft, changes.props);
        }
      }
    }

    return { props: getHtmlProps(draft), refs: draft.refs, wrappers: draft.wrappers };
  };
};

const none: readonly never[] = [];

const getPositionsByProp = (plugins: readonly Plugin[]) => {
  const positionsByProp = new Map<string, number[]>();

  for (const [position, { props }] of plugins.entries()) {
    for (const name of props) {
      getOrInsert(positionsByProp, name, []).push(position);
    }
  }

  return positionsByProp;
};

const add = (draft: Draft, { classes, style, ref, wrapper }: Changes) => {
  if (typeof classes === "string") {
    addClass(draft, classes);
  } else {
    for (const name of classes || none) {
      addClass(draft, name);
    }
  }

  if (style) {
    draft.style = { ...draft.style, ...style };
  }

  if (ref) {
    draft.refs.push(ref);
  }

  if (wrapper) {
    draft.wrappers.push(wrapper);
  }
};

const addClass = ({ classes }: Draft, name: string | false | undefined) => {
  if (name && !classes.includes(name)) {
    classes.push(name);
  }
};

const getHtmlProps = ({ props, classes, style }: Draft): Props => {
  const { className, $className, style: ownStyle, $style } = props;
  const htmlProps: Record<string, unknown> = {};

  for (const name in props) {
    if (!name.startsWith("$")) {
      htmlProps[name] = props[name];
    }
  }

  // Few elements need classes to be sorted out, which would cost more than all plugins.
  const given = $className ? cssNames(className as string, $className as ClassNames) : className;

  if (given || classes.length > 0) {
    htmlProps.className = (given ? [given, ...classes] : classes).join(" ");
  }

  if ($style || style) {
    htmlProps.style = { ...($style as Style), ...style, ...(ownStyle as Style) };
  }

  return htmlProps;
};
