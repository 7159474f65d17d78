pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What the mother could cook.
TandriGroup {
    id: root

    required property var recipes // { title, description, icon, tint, foreground }

    Repeater {
        model: root.recipes.length

        TandriRow {
            id: dish

            required property int index
            readonly property var recipe: root.recipes[index] ?? {}

            leading: TandriIconTile {
                icon: dish.recipe.icon ?? ""
                tint: dish.recipe.tint ?? "transparent"
                foreground: dish.recipe.foreground ?? "transparent"
            }
            title: recipe.title ?? ""
            subtitle: recipe.description ?? ""
        }
    }
}
