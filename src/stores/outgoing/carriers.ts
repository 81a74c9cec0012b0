let fetch = (): Promise<unknown> => Promise.resolve();

/** How the code of all kinds is had. Most pages load it anyway; another one only for what was left behind. */
export const setCarriers = (how: () => Promise<unknown>): void => void (fetch = how);

export const fetchCarriers = (): Promise<unknown> => fetch();
