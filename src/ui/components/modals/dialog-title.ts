import { createContext } from "react";

/** The id of the title that names the dialog around. Whoever draws a dialog chooses it, and its header takes it. */
export const DialogTitleContext = createContext<string | undefined>(undefined);
