package cn.ostrelle.app;

import android.content.Context;
import android.content.res.Configuration;
import android.os.Bundle;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;
import java.util.Locale;

public class MainActivity extends BridgeActivity {

    /** The system's own words inside the app, such as the menu over selected text, are Chinese on any phone. */
    @Override
    protected void attachBaseContext(Context base) {
        Locale.setDefault(Locale.SIMPLIFIED_CHINESE);
        Configuration chinese = new Configuration(base.getResources().getConfiguration());
        chinese.setLocale(Locale.SIMPLIFIED_CHINESE);
        super.attachBaseContext(base.createConfigurationContext(chinese));
    }

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        registerPlugin(PhotoPositions.class);
        EdgeToEdge.enable(this);
        super.onCreate(savedInstanceState);
    }
}
