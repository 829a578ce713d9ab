import { type ComponentProps, createContext, use } from "react";
import { Div } from "#ui/elements/elements.ts";

/** Whether the pointer or the focus is on the row around a component. */
export const contextForRowIsExamined = createContext(false);

/** The buttons of a row. They are there only while the user is at the row. */
export const NavigatorHoverCommands = ({ $className, ...props }: ComponentProps<typeof Div>) =>
  use(contextForRowIsExamined) && (
    <Div {...props} $className={["NavigatorHoverCommands", $className]} />
  );
