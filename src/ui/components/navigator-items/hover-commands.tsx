import { type ComponentProps, createContext, use } from "react";
import { Div } from "#ui/elements/elements.ts";

/** Whether the pointer or the focus is on the row around a component. */
export const contextForRowIsExamined = createContext(false);

/** What can be done with a row. It is there only while the user is at the row. */
export const NavigatorHoverCommands = ({ $className, ...props }: ComponentProps<typeof Div>) =>
  use(contextForRowIsExamined) && (
    <Div {...props} $className={["NavigatorHoverCommands", $className]} />
  );
