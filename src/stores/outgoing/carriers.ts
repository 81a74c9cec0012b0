let fetch = (): Promise<unknown> => Promise.resolve();

/** How to load the modules of all kinds: an earlier page may have left letters of one that isn't loaded here. */
export const setCarriers = (how: () => Promise<unknown>): void => void (fetch = how);

export const fetchCarriers = (): Promise<unknown> => fetch();
