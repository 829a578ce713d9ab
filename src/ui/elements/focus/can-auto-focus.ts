import { createContext, use } from "react";

/** Whether what is rendered inside may take the focus by itself. A dock without the focus forbids it. */
const CanAutoFocusContext = createContext(true);

export const useCanAutoFocus = (): boolean => use(CanAutoFocusContext);
