#pragma once

// What nearly every screen is written with; docs/features.md shows how. It is precompiled, so a change to any of these
// compiles the whole application anew: no store, no feature's header and no opener of a screen belongs here.

#include "CommDef.h"
#include "app/Common/Buttons/BtnListNode.h"
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Dialogs/CommonRules.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Icons/UIRedTipEx.h"
#include "app/Common/Icons/UISpriteEx.h"
#include "app/Common/Labels/ColorLabel.h"
#include "app/Common/Screens/BaseDlg1.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Common/Screens/Ui.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "app/Openers/Toast.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/ProgressBar.h"
#include "engine/scene/Director.h"
#include "engine/text/DigitLabel.h"

using Language::getLanText;
