import { getClassPlugin } from "../class-plugin.ts";
import { getPlugin } from "../plugin.ts";
import type { ClickProps } from "./click.ts";

export const textAlignPlugin = getClassPlugin("$textAlign", {
  left: "text-align: left",
  center: "text-align: center",
  right: "text-align: right",
});

export const textSelectablePlugin = getClassPlugin("$textSelectable", {
  true: "user-select: text",
  false: "user-select: none",
});

/** Text that can be clicked is not selected by the way, unless the element says otherwise. */
export const defaultTextSelectablePlugin = getPlugin({
  props: ["$onClick"],
  getChanges: ({
    $textSelectable = false,
  }: Pick<ClickProps, "$onClick"> & { readonly $textSelectable?: boolean }) => ({
    props: { $textSelectable },
  }),
});
