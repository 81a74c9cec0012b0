// Placeholder until copying and saving are built: the door's names and types stand.
export const copyText = async (_text: string): Promise<void> => {};
export const saveFileToDevice = async (_url: string, _name: string): Promise<void> => {};
