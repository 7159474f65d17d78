import Tandri

// A question answered by one of several `TandriSimpleDialogOption`s.
TandriDialog {}
