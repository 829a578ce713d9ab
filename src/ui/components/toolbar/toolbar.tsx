import type { ComponentProps, ReactNode } from "react";
import { HorizontalScrollbar } from "#ui/components/layout/horizontal-scrollbar.tsx";
import { Div } from "#ui/elements/elements.ts";

/**
 * One line of controls above a panel. Where they don't fit, the mouse wheel moves them:
 *
 *     <Toolbar>
 *       <ToolbarItems>
 *         <ToolbarButton Icon={AddIcon} $tooltip="Add" $onClick={add} />
 *         <ToolbarResizableSeparator />
 *         <ToolbarText>12 pods</ToolbarText>
 *       </ToolbarItems>
 *     </Toolbar>
 */
export const Toolbar = ({ children, ...props }: ComponentProps<typeof Div>) => (
  <Div
    $padding={{ horizontal: "s" }}
    $width="full"
    $border={{ bottom: { width: "xxs", color: "grey60" } }}
    $backgroundColor="backgroundPrimary"
    {...props}
  >
    <HorizontalScrollbar $width="full">{children}</HorizontalScrollbar>
  </Div>
);

export const ToolbarItems = (props: ComponentProps<typeof Div>) => (
  <Div $flex={{ gap: "xs", verticalAlign: "center" }} $height="6xl" {...props} />
);

/** Takes the free width, so that the controls after it stand at the end. */
export const ToolbarResizableSeparator = () => <Div $flexChild />;

export const ToolbarDivider = () => (
  <Div $width="4xs" $height="xl" $backgroundColor="grey30" $flexChild="fixed" />
);

export const ToolbarText = ({ children }: { readonly children?: ReactNode }) => (
  <Div $font={{ noWrap: true }} $padding={{ horizontal: "xs" }}>
    {children}
  </Div>
);
