import type { Ref } from "react";
import { getOrInsert, getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { type ClassNames, cssNames } from "#core/utilities/texts/css-names.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import type { Changes, Plugin, Props, Style, Wrapper } from "./plugin.ts";

export type PropsFromPlugins = {
  /** Those that HTML knows. */
  readonly props: Props;
  readonly refs: readonly Ref<HTMLElement>[];
  /** The first stands closest to the element. */
  readonly wrappers: readonly Wrapper[];
};

/** Runs plugins over the props of an element. Without states it gives nothing if one of them needs its own. */
export type ApplyPlugins = {
  (given: Props): PropsFromPlugins | undefined;
  (given: Props, states: Map<Plugin, unknown>): PropsFromPlugins;
};

/** Gives the function for an ordered list of plugins. It finds the few that an element needs by its props. */
export const getPropsFromPlugins = (plugins: readonly Plugin[], defaults?: Props): ApplyPlugins => {
  const positionsByProp = getPositionsByProp(plugins);

  // One for all elements, as they are dealt with one after the other.
  const isDue = new Uint8Array(plugins.length);

  const findDue = (props: Props) => {
    isDue.fill(0);

    for (const name in props) {
      const value = props[name];

      if (isDefined(value)) {
        for (const position of positionsByProp.get(name) ?? none) {
          if (value || plugins[position]?.takesFalsy) {
            isDue[position] = 1;
          }
        }
      }
    }
  };

  return ((given: Props, states?: Map<Plugin, unknown>) => {
    let props = given;
    let classes = "";
    let style: Style | undefined;
    let refs: readonly Ref<HTMLElement>[] = none;
    let wrappers: readonly Wrapper[] = none;
    findDue(given);

    for (let position = 0; position < plugins.length; position++) {
      const plugin = plugins[position];

      if (!isDue[position] || !plugin) {
        continue;
      }

      if (plugin.createState && !states) {
        return undefined;
      }

      const state =
        plugin.createState && states && getOrInsertWith(states, plugin, plugin.createState);
      const changes = plugin.getChanges(props as never, state as never);
      classes += getClasses(changes);

      if (changes.style) {
        style = { ...style, ...changes.style };
      }

      if (changes.ref) {
        refs = [...refs, changes.ref];
      }

      if (changes.wrapper) {
        wrappers = [...wrappers, changes.wrapper];
      }

      if (changes.props) {
        props = { ...props, ...changes.props };
        findDue(props);
      }
    }

    return { props: { ...defaults, ...getHtmlProps(props, classes, style) }, refs, wrappers };
  }) as ApplyPlugins;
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

/** Each with a blank before it. */
const getClasses = ({ classes = none }: Changes) => {
  let text = "";

  if (typeof classes === "string") {
    return ` ${classes}`;
  }

  for (const name of classes || none) {
    if (name) {
      text += ` ${name}`;
    }
  }

  return text;
};

const getHtmlProps = (props: Props, classes: string, added: Style | undefined): Props => {
  const { className, $className, style, $style } = props;
  const htmlProps: Record<string, unknown> = {};

  for (const name in props) {
    if (name[0] !== "$" && name !== "children" && name !== "ref" && props[name] !== undefined) {
      htmlProps[name] = props[name];
    }
  }

  // Few elements need classes to be sorted out, which would cost more than all plugins.
  const given = $className ? cssNames(className as string, $className as ClassNames) : className;

  if (given || classes) {
    htmlProps.className = given ? `${given}${classes}` : classes.slice(1);
  }

  if ($style || added) {
    htmlProps.style = { ...($style as Style), ...added, ...(style as Style) };
  }

  return htmlProps;
};
