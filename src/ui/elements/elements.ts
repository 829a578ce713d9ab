/*
 * Makes a component for each tag that views use, from the tag and a list of plugins. Given props
 * go through the plugins in the order of the list, and an earlier one can change or take away what
 * later ones would handle. Lists with special plugins therefore have these in front of the shared
 * ones, and moving them can change the result. All components are made once, when the module
 * loads: a component made during rendering would be a new type to React, which would replace the
 * element in the page each time.
 */
import { getElementComponent } from "./element-component.tsx";
import {
  besidePlugins,
  buttonPlugins,
  clickablePlugins,
  commonPlugins,
  inputPlugins,
  pointerAndFocusPlugins,
} from "./plugins.ts";

// The elements that views are made of. Beside the props of its tag, each takes the `$`-props of its plugins:
//
//     <Div $flex={{ direction: "vertical", gap: "m" }} $padding="m">

const plugins = [...commonPlugins, ...besidePlugins, ...pointerAndFocusPlugins] as const;

export const A = getElementComponent("a", plugins);
/** Submits the form around it only with the type "submit". */
export const Button = getElementComponent("button", [...buttonPlugins, ...plugins], {
  type: "button",
});
export const Canvas = getElementComponent("canvas", plugins);
/**
 * The same tag as `Div`, but with the plugins for clicks. `Div` doesn't accept props such as
 * `$onClick`.
 */
export const ClickableDiv = getElementComponent("div", [...clickablePlugins, ...plugins]);
export const ClickableLi = getElementComponent("li", [...clickablePlugins, ...plugins]);
export const Code = getElementComponent("code", plugins);
export const Dialog = getElementComponent("dialog", plugins);
export const Div = getElementComponent("div", plugins);
export const Form = getElementComponent("form", plugins);
export const H1 = getElementComponent("h1", plugins);
export const H2 = getElementComponent("h2", plugins);
export const H3 = getElementComponent("h3", plugins);
export const H4 = getElementComponent("h4", plugins);
export const H5 = getElementComponent("h5", plugins);
export const H6 = getElementComponent("h6", plugins);
export const Header = getElementComponent("header", plugins);
export const I = getElementComponent("i", plugins);
export const Img = getElementComponent("img", plugins);
/**
 * Spells out its list in order to leave out `besidePlugins`: an input can't have content, so there
 * is no room in it for what they would add, such as a tooltip.
 */
export const Input = getElementComponent("input", [
  ...inputPlugins,
  ...commonPlugins,
  ...pointerAndFocusPlugins,
]);
export const Label = getElementComponent("label", plugins);
export const Li = getElementComponent("li", plugins);
export const Main = getElementComponent("main", plugins);
export const Nav = getElementComponent("nav", plugins);
export const Ol = getElementComponent("ol", plugins);
export const P = getElementComponent("p", plugins);
export const Pre = getElementComponent("pre", plugins);
export const Span = getElementComponent("span", plugins);
export const Svg = getElementComponent("svg", plugins);
export const TBody = getElementComponent("tbody", plugins);
export const Table = getElementComponent("table", plugins);
export const Td = getElementComponent("td", plugins);
/**
 * Takes the input plugins like `Input`, but with the full shared list after them, `besidePlugins`
 * included.
 */
export const TextArea = getElementComponent("textarea", [...inputPlugins, ...plugins]);
export const Th = getElementComponent("th", plugins);
export const Tr = getElementComponent("tr", plugins);
export const Ul = getElementComponent("ul", plugins);
